import { AppImage } from './app_image';

interface AssignButtonProps {
  onTap: () => void;
  /** Who gets what, for those who can't see the picture. */
  label: string;
  /** In design units. */
  height: number;
  width: number;
}

/** Gives a patient something: a survey, a video. */
export function AssignButton({ onTap, label, height, width }: AssignButtonProps) {
  const inUnits = (size: number) => `calc(var(--unit) * ${size})`;
  return (
    <button
      type="button"
      className="grid shrink-0 place-items-center rounded-48 bg-main-blue/15 text-readable-blue"
      style={{ height: inUnits(height), width: inUnits(width) }}
      aria-label={label}
      onClick={onTap}
    >
      <AppImage asset="assets/images/add-share.svg" className="size-24" />
    </button>
  );
}
