import { AppImage } from './app_image';

interface FieldPickerWidgetProps {
  /** Opens a picker. */
  onTap: () => void;
  label: string;
  /** The current value, or what stands in its place. */
  value: string;
  isEmpty: boolean;
}

/** A date field: its value is chosen, not typed. */
export function FieldPickerWidget({ onTap, label, value, isEmpty }: FieldPickerWidgetProps) {
  return (
    <button
      type="button"
      className="flex min-h-48 w-full items-center gap-8 rounded-48 bg-main-blue/15 px-12 py-6 text-14 leading-tight"
      onClick={onTap}
    >
      <AppImage asset="assets/images/calendar.svg" className="size-24 text-main-blue" />
      <span className="grow text-left text-readable-blue">{label}</span>
      <span className={`max-w-210 text-right ${isEmpty ? 'text-dark-blue/75' : ''}`}>{value}</span>
    </button>
  );
}
