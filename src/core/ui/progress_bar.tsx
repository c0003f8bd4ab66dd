import type { HexColor } from '@/resources/app_colors';

interface ProgressBarProps {
  value: number;
  total: number;
  /** The usual blue without one, and gold once everything is done. */
  color?: HexColor;
}

/** Fills up to its share when it is first seen. */
export function ProgressBar({ value, total, color }: ProgressBarProps) {
  const share = total > 0 ? Math.min(Math.max(value / total, 0), 1) : 0;
  return (
    <div className="h-18 rounded-10 bg-white py-[calc(var(--unit)*1.5)]">
      <div
        className={`h-15 rounded-10 ${share === 1 ? 'bg-aux6' : 'bg-main-blue'}`}
        style={{
          width: `${share * 100}%`,
          backgroundColor: color?.css,
          animation: 'fill-bar 2s ease-in-out',
        }}
      />
    </div>
  );
}
