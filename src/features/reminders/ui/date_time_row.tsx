import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { DateRange, DateTimePickerWidget } from '@/core/ui/date_time_picker.widget';
import { InputTriggerWidget } from '@/core/ui/input_trigger.widget';
import * as Utils from '@/utils/utils';

interface DateTimeRowProps {
  label: 'from' | 'until';
  date: Date;
  /** The date is only a proposal. */
  isUnset?: boolean;
  hasError: boolean;
  onSelected: (date: Date) => void;
}

/** The row of a form that holds a day with its time. */
export function DateTimeRow({ label, date, isUnset = false, hasError, onSelected }: DateTimeRowProps) {
  const texts = useLocalizations();
  const choose = () =>
    rootNavigator.showDialog(() => (
      <DateTimePickerWidget initialDate={date} range={DateRange.sixMonth} onSelected={onSelected} />
    ));
  return (
    <InputTriggerWidget
      iconAsset="assets/images/calendar.svg"
      label={texts.text(`addTaskScreen.${label}`)}
      value={Utils.getSchedulingDateTimeString(date, texts)}
      hasValue={!isUnset}
      hasError={hasError}
      onTap={choose}
    />
  );
}
