import { AppImage } from './app_image';

interface LabelShowMoreWidgetProps {
  onTap: () => void;
  label: string;
}

/** Leads to the rest of a list. The thumb may miss the line by a little. */
export function LabelShowMoreWidget({ onTap, label }: LabelShowMoreWidgetProps) {
  return (
    <button
      type="button"
      className="relative flex min-h-32 w-full items-center justify-end font-semibold text-16 text-readable-blue after:absolute after:inset-x-0 after:-inset-y-8"
      onClick={onTap}
    >
      {label}
      <AppImage asset="assets/images/right-arrow.svg" className="size-20" />
    </button>
  );
}
