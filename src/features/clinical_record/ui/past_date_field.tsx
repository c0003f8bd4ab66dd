import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { FieldPickerWidget } from '@/core/ui/field_picker.widget';
import { SetFullDateDialog } from '@/core/ui/set_full_date.dialog';
import * as Utils from '@/utils/utils';

interface PastDateFieldProps {
  date: Date | null;
  onSelected: (date: Date) => void;
}

/** Asks when something was, today at the latest. */
export function PastDateField({ date, onSelected }: PastDateFieldProps) {
  const texts = useLocalizations();
  const choose = () =>
    void rootNavigator.showDialog(
      () => (
        <SetFullDateDialog
          initialDate={date ?? new Date()}
          pastOnly
          lastDate={new Date()}
          onSelected={onSelected}
        />
      ),
      { transition: 'panel' },
    );
  return (
    <FieldPickerWidget
      label={texts.text('addAllergyScreen.date')}
      value={date ? Utils.getFullWrittenDate(date, texts) : texts.text('addAllergyScreen.noDate')}
      isEmpty={date === null}
      onTap={choose}
    />
  );
}
