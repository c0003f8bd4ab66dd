import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import { onActionKey } from '@/core/ui/text_field';
import type { ProfileInputProps } from './profile_inputs';

/** A text beside its label, or below it where it is long. */
export function EditUserProfileCustomInput({ controller, input }: ProfileInputProps) {
  const texts = useLocalizations();
  const { field, label, iconAsset, hint, inputMode, autoComplete = 'off' } = input;
  const hasError = controller.errorOf(field) !== undefined;
  return (
    <label
      className={`flex flex-wrap items-center gap-x-8 rounded-20 bg-main-blue/15 px-12 py-6 outline-2 -outline-offset-2 ${hasError ? 'outline-error-red' : 'outline-transparent has-focus:outline-main-blue'}`}
    >
      <span className="flex min-h-36 max-w-full items-center gap-8 text-14 text-readable-blue">
        <AppImage asset={iconAsset} className="size-24 text-main-blue" />
        {texts.text(label)}
      </span>
      <input
        className="field-sizing-content h-36 min-w-80 max-w-full grow text-right text-16 outline-none placeholder:text-14 placeholder:text-readable-blue"
        // An e-mail address loses the blank that a phone's keyboard leaves behind it.
        type={inputMode === 'email' ? 'email' : 'text'}
        value={controller.textOf(field)}
        placeholder={texts.text(hint)}
        inputMode={inputMode}
        autoComplete={autoComplete}
        enterKeyHint="done"
        aria-invalid={hasError}
        aria-describedby={`${field}_error`}
        onKeyDown={onActionKey('done')}
        onChange={({ target }) => controller.setEditProfileField(field, target.value)}
      />
    </label>
  );
}
