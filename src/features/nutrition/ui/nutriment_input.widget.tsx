import { type FormEvent, useId, useRef } from 'react';
import { useValidator } from '@/core/ui/input.widget';
import { fieldText, onActionKey, standardLook, type TextInputAction } from '@/core/ui/text_field';

interface NutrimentInputWidgetProps {
  label: string;
  unit: string;
  /** What the field holds at first. */
  value: string;
  textInputAction?: TextInputAction;
  /** Receives the whole content after each change. */
  onChanged?: (text: string) => void;
  /** Answers what is wrong with a text, if anything. It is shown from the first change on. */
  validator?: (text: string) => string | undefined;
  readOnly?: boolean;
}

const mostCharacters = 7;

/** The keyboards of many languages have only a comma for decimals. */
function pointForComma(field: HTMLInputElement) {
  if (!field.value.includes(',')) return;
  const { selectionStart, selectionEnd } = field;
  field.value = field.value.replaceAll(',', '.');
  field.setSelectionRange(selectionStart, selectionEnd);
}

/** A number with its name before it and its unit behind it. */
export function NutrimentInputWidget(props: NutrimentInputWidgetProps) {
  const { label, unit, value, textInputAction = 'next', onChanged, validator, readOnly = false } = props;
  const field = useRef<HTMLInputElement>(null);
  const { error, onInvalid, check } = useValidator(field, validator);
  const [unitId, errorId] = [useId(), useId()];

  function change({ currentTarget }: FormEvent<HTMLInputElement>) {
    pointForComma(currentTarget);
    check();
    currentTarget.checkValidity();
    onChanged?.(currentTarget.value);
  }

  const look = readOnly ? 'rounded-20 bg-dark-blue/10' : standardLook;
  return (
    <div>
      <label
        className={`flex min-h-48 items-center gap-8 px-16 ${look} outline-2 outline-transparent -outline-offset-2 focus-within:outline-main-blue has-aria-invalid:outline-error-red`}
      >
        <span className="py-4 text-readable-blue leading-tight">{label}</span>
        <input
          ref={field}
          className={`${fieldText} min-w-64 flex-1 self-stretch text-right font-semibold`}
          defaultValue={value}
          placeholder="--"
          inputMode="decimal"
          autoComplete="off"
          maxLength={mostCharacters}
          disabled={readOnly}
          enterKeyHint={textInputAction}
          aria-invalid={error !== ''}
          aria-describedby={`${unitId} ${errorId}`}
          onInvalid={onInvalid}
          onInput={change}
          onKeyDown={onActionKey(textInputAction)}
        />
        <span id={unitId} className="shrink-0 text-dark-blue/75">
          {unit}
        </span>
      </label>
      <p id={errorId} className="px-16 pt-4 text-14 text-alert empty:hidden" role="alert">
        {error}
      </p>
    </div>
  );
}
