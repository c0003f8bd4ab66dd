import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { DateRange, DateTimePickerWidget } from '@/core/ui/date_time_picker.widget';
import * as Utils from '@/utils/utils';

interface DateTimeButtonProps {
  date: Date;
  onSelected: (date: Date) => void;
  /** Says what the date means, where that is not plain. */
  label?: string;
}

/** A moment that can be changed. */
export function DateTimeButton({ date, onSelected, label }: DateTimeButtonProps) {
  const texts = useLocalizations();
  const shown = Utils.getMeasurementDialogTimeString(date, texts);
  const change = () =>
    rootNavigator.showDialog(
      () => <DateTimePickerWidget initialDate={date} range={DateRange.monthRange} onSelected={onSelected} />,
      { transition: 'panel' },
    );
  return (
    <button
      type="button"
      className="flex min-h-48 items-center gap-8 font-semibold text-16 text-readable-blue"
      aria-label={label && `${label}: ${shown}`}
      onClick={change}
    >
      {shown}
      <AppImage asset="assets/images/edit-task.svg" className="size-20" />
    </button>
  );
}
