import type { RefObject } from 'react';

interface NoteFieldProps {
  label: string;
  initialText: string;
  onChanged: (text: string) => void;
  enabled?: boolean;
  fieldRef?: RefObject<HTMLTextAreaElement | null>;
}

/** Where a note is written and read. */
export const NoteField = ({ label, initialText, onChanged, enabled = true, fieldRef }: NoteFieldProps) => (
  <textarea
    ref={fieldRef}
    className="mx-16 h-212 shrink resize-none rounded-4 bg-main-blue/10 p-12 text-16 outline-2 outline-transparent -outline-offset-2 focus:outline-main-blue"
    aria-label={label}
    defaultValue={initialText}
    readOnly={!enabled}
    onChange={({ currentTarget }) => onChanged(currentTarget.value)}
  />
);
