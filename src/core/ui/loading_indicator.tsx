interface LoadingIndicatorProps {
  /** Diameter and stroke in design units. */
  size?: number;
  strokeWidth?: number;
  className?: string;
}

/** Turns in the middle of the room that it is given. */
export function LoadingIndicator({ size = 32, strokeWidth = 3, className }: LoadingIndicatorProps) {
  return (
    <div className={`grid h-full place-items-center text-main-blue ${className ?? ''}`} role="progressbar">
      <svg
        className="animate-spin"
        style={{ width: `calc(var(--unit) * ${size})` }}
        viewBox={`0 0 ${size} ${size}`}
        aria-hidden="true"
      >
        <circle
          cx={size / 2}
          cy={size / 2}
          r={(size - strokeWidth) / 2}
          fill="none"
          stroke="currentColor"
          strokeWidth={strokeWidth}
          strokeDasharray={`${size * 2} ${size}`}
          strokeLinecap="round"
        />
      </svg>
    </div>
  );
}
