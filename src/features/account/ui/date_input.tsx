import { isValid, parseISO } from 'date-fns';
import { rootNavigator } from '@/core/navigation/navigator';
import { SetFullDateDialog } from '@/core/ui/set_full_date.dialog';
import * as Utils from '@/utils/utils';
import { EditProfileField } from '../domain/edit_profile_field';
import { ChoiceInput } from './profile_choices';
import type { ProfileInputProps } from './profile_inputs';

const lastValidity = new Date(2100, 0, 1);

/** Nobody is born tomorrow; a licence ends in the future. */
export function DateInput({ controller, input }: ProfileInputProps) {
  const { field } = input;
  const text = controller.textOf(field);

  const choose = () => {
    const today = new Date();
    const date = parseISO(text);
    const isPast = field === EditProfileField.dateOfBirth;
    return rootNavigator.showDialog(
      () => (
        <SetFullDateDialog
          initialDate={isValid(date) ? date : today}
          pastOnly={isPast}
          lastDate={isPast ? today : lastValidity}
          onSelected={(chosen) => controller.setEditProfileField(field, Utils.formatDate(chosen))}
        />
      ),
      { transition: 'panel' },
    );
  };

  const dayFirst = text.split('-').reverse().join('-');
  return <ChoiceInput controller={controller} input={input} value={dayFirst} onTap={choose} />;
}
