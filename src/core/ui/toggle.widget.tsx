import { AppColors } from '@/resources/app_colors';
import { getEquivalentColorWithoutOpacity } from '@/utils/state_colors';

interface ToggleWidgetProps {
  value: boolean;
  /** Receives the new value; the switch shows it once the caller hands it back. */
  onChanged: (value: boolean) => void;
  /** A change is being saved: it stays as it is, and waits. */
  isBusy?: boolean;
  /** What it switches, where no label around it says so. */
  label?: string;
}

// The knob lies on the track, so neither may let the other shine through.
const look = {
  on: { knob: AppColors.mainBlue, track: AppColors.mainBlue30 },
  off: { knob: AppColors.darkBlue15, track: AppColors.darkBlue60 },
};
const opaque = (color: typeof AppColors.mainBlue) => getEquivalentColorWithoutOpacity(color).css;

/** An on-off switch. */
export function ToggleWidget({ value, onChanged, isBusy = false, label }: ToggleWidgetProps) {
  const { knob, track } = look[value ? 'on' : 'off'];
  return (
    <span
      className={`relative inline-grid size-48 shrink-0 place-items-center ${isBusy ? 'animate-pulse' : ''}`}
    >
      <input
        type="checkbox"
        role="switch"
        aria-checked={value}
        aria-busy={isBusy}
        className="absolute inset-0 cursor-pointer appearance-none rounded-12"
        aria-label={label}
        checked={value}
        onChange={(event) => isBusy || onChanged(event.target.checked)}
      />
      <span
        className="pointer-events-none h-20 w-44 rounded-20 transition-colors"
        style={{ background: opaque(track) }}
      />
      <span
        className={`pointer-events-none absolute left-2 size-24 rounded-24 shadow-[0_1px_3px] shadow-black/40 transition ${value ? 'translate-x-20' : ''}`}
        style={{ background: opaque(knob) }}
      />
    </span>
  );
}
