import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { InputTriggerWidget } from '@/core/ui/input_trigger.widget';
import { MessageType } from '@/core/ui/message_type';
import { PickerCustomWidget } from '@/core/ui/picker_custom.widget';
import * as Utils from '@/utils/utils';
import { genderCodes } from '../domain/edit_user_profile.controller';
import type { ProfileInputProps } from './profile_inputs';

export function GenderInput({ controller, input }: ProfileInputProps) {
  const texts = useLocalizations();
  const position = genderCodes.indexOf(controller.textOf(input.field));
  const options = [texts.text('editProfileScreen.male'), texts.text('editProfileScreen.female')];

  const choose = () =>
    rootNavigator.showDialog(() => (
      <PickerCustomWidget
        title={texts.text(input.label)}
        options={options}
        initialPosition={Math.max(position, 0)}
        onSelected={(index) => controller.setEditProfileField(input.field, genderCodes[index])}
      />
    ));

  return <ChoiceInput controller={controller} input={input} value={options[position]} onTap={choose} />;
}

export function SpecialtyInput({ controller, input }: ProfileInputProps) {
  const texts = useLocalizations();
  const specialty = controller.textOf(input.field);

  async function choose() {
    if (!controller.specialties) await controller.getMedicSpecialityList();
    const { specialties } = controller;
    if (!specialties) {
      return Utils.showMessageDialog(texts.text('homeScreen.genericErrorMsg'), MessageType.error);
    }
    return rootNavigator.showDialog(() => (
      <PickerCustomWidget
        title={texts.text(input.label)}
        options={specialties}
        initialPosition={specialties.indexOf(specialty)}
        onSelected={(index) => controller.setEditProfileField(input.field, specialties[index])}
      />
    ));
  }

  return <ChoiceInput controller={controller} input={input} value={specialty} onTap={choose} />;
}

interface ChoiceInputProps extends ProfileInputProps {
  value: string | undefined;
  onTap: () => unknown;
}

export function ChoiceInput({ controller, input, value, onTap }: ChoiceInputProps) {
  const texts = useLocalizations();
  return (
    <InputTriggerWidget
      iconAsset={input.iconAsset}
      label={texts.text(input.label)}
      value={value || texts.text(input.hint)}
      hasValue={Boolean(value)}
      hasError={controller.errorOf(input.field) !== undefined}
      onTap={onTap}
    />
  );
}
