import { useLocalizations } from '../domain/use_controller';
import { AppImage } from './app_image';
import { fieldText, onActionKey, standardLook, type TextInputAction } from './text_field';

interface PasswordInputWidgetProps {
  hint: string;
  value: string;
  onChanged: (text: string) => void;
  onSubmitted?: () => void;
  isVisible: boolean;
  onToggleVisible: () => void;
  isInvalid?: boolean;
  textInputAction: TextInputAction;
  /** Tells the phone's password store what belongs here. */
  autoComplete: 'current-password' | 'new-password';
}

/** A field for a password, with an eye that shows what has been typed. */
export function PasswordInputWidget(props: PasswordInputWidgetProps) {
  const { hint, value, onChanged, onSubmitted, isVisible, onToggleVisible, isInvalid, textInputAction } =
    props;
  const texts = useLocalizations();
  return (
    <div className="relative">
      <input
        className={`${fieldText} ${standardLook} h-48 pr-56 pl-16`}
        type={isVisible ? 'text' : 'password'}
        placeholder={hint}
        aria-label={hint}
        aria-invalid={isInvalid}
        value={value}
        autoComplete={props.autoComplete}
        autoCapitalize="none"
        spellCheck={false}
        enterKeyHint={textInputAction}
        onKeyDown={onActionKey(textInputAction, onSubmitted)}
        onChange={({ target }) => onChanged(target.value)}
      />
      <button
        type="button"
        className="absolute top-0 right-4 grid size-48 place-items-center text-readable-blue"
        aria-label={texts.text('loginScreen.showPassword')}
        aria-pressed={isVisible}
        onClick={onToggleVisible}
      >
        <AppImage
          asset={isVisible ? 'assets/images/eye-off.svg' : 'assets/images/eye.svg'}
          className="size-24"
        />
      </button>
    </div>
  );
}
