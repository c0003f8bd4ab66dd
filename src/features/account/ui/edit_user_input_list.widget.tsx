import { useLocalizations } from '@/core/domain/use_controller';
import { EditProfileField } from '../domain/edit_profile_field';
import type { EditUserProfileScreenController } from '../domain/edit_user_profile.controller';
import { DateInput } from './date_input';
import { EditUserProfileCustomInput } from './edit_user_profile_custom_input';
import { GenderInput, SpecialtyInput } from './profile_choices';
import { type ProfileInputProps, profileSections } from './profile_inputs';

/** Every field that concerns the person, in titled sections. */
export function EditUserInputListWidget({ controller }: { controller: EditUserProfileScreenController }) {
  const texts = useLocalizations();
  const sections = profileSections.map(({ title, inputs }) => ({
    title,
    inputs: inputs.filter(({ field }) => controller.isShown(field)),
  }));
  return (
    <div className="px-20 pt-8 pb-20">
      {sections.map(
        ({ title, inputs }) =>
          inputs.length > 0 && (
            <section key={title} className="flex flex-col gap-12 pb-12">
              <h2 className="pt-12 text-18 text-readable-blue">{texts.text(title)}</h2>
              {inputs.map((input) => (
                <LabelledInput key={input.field} controller={controller} input={input} />
              ))}
            </section>
          ),
      )}
    </div>
  );
}

const kinds: Partial<Record<EditProfileField, typeof EditUserProfileCustomInput>> = {
  [EditProfileField.dateOfBirth]: DateInput,
  [EditProfileField.medicValidity]: DateInput,
  [EditProfileField.gender]: GenderInput,
  [EditProfileField.medicSpecialty]: SpecialtyInput,
};

/** With what is wrong below it. */
function LabelledInput({ controller, input }: ProfileInputProps) {
  const texts = useLocalizations();
  const error = controller.errorOf(input.field);
  const Input = kinds[input.field] ?? EditUserProfileCustomInput;
  return (
    <div>
      <Input controller={controller} input={input} />
      {error && (
        <p id={`${input.field}_error`} className="px-12 pt-4 text-14 text-alert" role="alert">
          {texts.text(error)}
        </p>
      )}
    </div>
  );
}
