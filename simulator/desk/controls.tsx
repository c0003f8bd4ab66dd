import { type ReactNode, useState } from 'react';

/** A part of the panel that folds; the browser remembers how it was left. */
export function Section({
  title,
  isOpen = false,
  children,
}: {
  title: string;
  isOpen?: boolean;
  children: ReactNode;
}) {
  const key = `desk: ${title}`;
  const [wasOpen] = useState(() => localStorage.getItem(key) ?? (isOpen ? 'open' : 'closed'));
  return (
    <details
      open={wasOpen === 'open'}
      className="rounded-xl bg-white shadow-sm open:pb-3"
      onToggle={({ currentTarget }) => localStorage.setItem(key, currentTarget.open ? 'open' : 'closed')}
    >
      <summary className="rounded-xl px-3 py-2 font-semibold text-slate-800 select-none hover:text-sky-700">
        {title}
      </summary>
      <div className="flex flex-col gap-2 px-3 pt-1">{children}</div>
    </details>
  );
}

interface ButtonProps {
  onClick?(): unknown;
  /** Sends the form around it. */
  isSubmit?: boolean;
  children: ReactNode;
  title?: string;
  isOn?: boolean;
  isDisabled?: boolean;
}

export function Button({ onClick, isSubmit, children, title, isOn, isDisabled }: ButtonProps) {
  const look = isOn ? 'border-sky-700 bg-sky-700 text-white' : 'border-slate-300 bg-white hover:bg-sky-50';
  return (
    <button
      type={isSubmit ? 'submit' : 'button'}
      title={title}
      disabled={isDisabled}
      aria-pressed={isOn}
      className={`inline-flex items-center justify-center gap-1.5 whitespace-nowrap rounded-lg border px-2.5 py-1 disabled:text-slate-400 ${look}`}
      onClick={() => void onClick?.()}
    >
      {children}
    </button>
  );
}

export const Buttons = ({ children }: { children: ReactNode }) => (
  <div className="flex flex-wrap gap-1.5">{children}</div>
);

/** A labelled value; the label belongs to the control inside. */
export function Field({ label, children }: { label: string; children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is the child.
    <label className="flex min-h-7 items-center justify-between gap-3">
      <span className="text-slate-600">{label}</span>
      {children}
    </label>
  );
}

const inputLook = 'min-w-0 rounded-lg border border-slate-300 bg-white px-2 py-1';

export function Choice<T extends string>(props: {
  label: string;
  value: T;
  options: Record<T, string>;
  onChange(value: T): void;
}) {
  const { label, value, options, onChange } = props;
  return (
    <Field label={label}>
      <select className={inputLook} value={value} onChange={({ target }) => onChange(target.value as T)}>
        {Object.entries<string>(options).map(([option, name]) => (
          <option key={option} value={option}>
            {name}
          </option>
        ))}
      </select>
    </Field>
  );
}

export function Switch({
  label,
  isOn,
  onChange,
}: {
  label: string;
  isOn: boolean;
  onChange(isOn: boolean): void;
}) {
  return (
    <Field label={label}>
      <input
        type="checkbox"
        className="size-4 accent-sky-700"
        checked={isOn}
        onChange={({ target }) => onChange(target.checked)}
      />
    </Field>
  );
}

/** Takes effect when the field is left or Enter is pressed. */
export function TextInput(props: {
  label: string;
  value: string;
  placeholder?: string;
  onChange(value: string): void;
}) {
  const { label, value, placeholder, onChange } = props;
  return (
    <Field label={label}>
      <input
        key={value}
        className={`${inputLook} w-44`}
        defaultValue={value}
        placeholder={placeholder}
        // The browser's own event: React's comes with each letter.
        ref={(input) => {
          if (input) input.onchange = () => onChange(input.value);
        }}
      />
    </Field>
  );
}
