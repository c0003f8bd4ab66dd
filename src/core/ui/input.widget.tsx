import { type ChangeEvent, type ReactNode, type RefObject, useId, useLayoutEffect, useState } from 'react';
import {
  type Field,
  fieldText,
  onActionKey,
  standardLook,
  type TextInputAction,
  useTextField,
} from './text_field';

interface InputWidgetProps {
  /** Receives the whole content after each change. */
  onChanged: (text: string) => void;
  onSubmitted?: (text: string) => void;
  /**
   * Answers what is wrong with a text, if anything. It is shown when the form around the field is checked or sent,
   * and until it is put right.
   */
  validator?: (text: string) => string | undefined;
  /** What the field holds: whoever draws it anew passes what has been typed. */
  initialText: string;
  hint: string;
  /** For a single line; in several ones the key begins the next. */
  textInputAction: TextInputAction;
  /** Classes in place of the standard fill and border. */
  decoration?: string;
  suffixIcon?: ReactNode;
  /** The field is always as high as this. */
  lines: number;
}

/** A text field of a form. */
export function InputWidget(props: InputWidgetProps) {
  const {
    onChanged,
    onSubmitted,
    hint,
    textInputAction,
    decoration = standardLook,
    suffixIcon,
    lines,
  } = props;
  const { field, binding } = useTextField(props);
  const { error, onInvalid, check } = useValidator(field, props.validator);
  const errorId = useId();

  const shared = {
    ...binding,
    className: `${fieldText} ${decoration} px-16 ${suffixIcon ? 'pr-48' : ''}`,
    placeholder: hint,
    'aria-label': hint,
    'aria-invalid': error !== '',
    'aria-describedby': errorId,
    onInvalid,
    onChange({ currentTarget }: ChangeEvent<Field>) {
      check();
      onChanged(currentTarget.value);
    },
  };

  return (
    <div>
      <div className="relative">
        {lines === 1 ? (
          <input
            {...shared}
            className={`${shared.className} h-48`}
            enterKeyHint={textInputAction}
            onKeyDown={onActionKey(textInputAction, onSubmitted)}
          />
        ) : (
          <textarea {...shared} className={`${shared.className} resize-none py-12`} rows={lines} />
        )}
        {suffixIcon && (
          <span className="absolute top-0 right-0 grid size-48 place-items-center">{suffixIcon}</span>
        )}
      </div>
      <p id={errorId} className="px-16 pt-4 text-14 text-alert empty:hidden" role="alert">
        {error}
      </p>
    </div>
  );
}

/** The browser asks the fields of a form whether they are valid; what they answer is shown in our own way. */
export function useValidator(
  field: RefObject<Field | null>,
  validator?: (text: string) => string | undefined,
) {
  const [error, setError] = useState('');
  const check = () => {
    const { current } = field;
    if (!current) return;
    current.setCustomValidity(validator?.(current.value) ?? '');
    if (error) setError(current.validationMessage);
  };
  useLayoutEffect(check);
  const onInvalid = (event: React.FormEvent<Field>) => {
    event.preventDefault();
    setError(event.currentTarget.validationMessage);
  };
  return { error, onInvalid, check };
}
