import { BadgeImage } from './badge_image';

interface CircularProgressBarProps {
  /** In design units, like the width of the ring, which lies half behind the picture. */
  radius: number;
  strokeWidth: number;
  /** From 0 to 100. */
  percentage: number;
  imageName: string | null;
}

/** A badge's picture in a ring that fills up to the progress, and turns golden when it is full. */
export function CircularProgressBar(props: CircularProgressBarProps) {
  const { radius, strokeWidth, percentage, imageName } = props;
  const edge = `calc(var(--unit) * ${2 * radius})`;
  const circle = { cx: radius, cy: radius, r: radius, strokeWidth, fill: 'none', pathLength: 100 };
  return (
    <div
      className="relative shrink-0"
      style={{ width: edge, height: edge, margin: `calc(var(--unit) * ${strokeWidth / 2})` }}
    >
      <svg
        className="-rotate-90 absolute inset-0 size-full overflow-visible"
        viewBox={`0 0 ${2 * radius} ${2 * radius}`}
        aria-hidden
      >
        <circle {...circle} className="stroke-white" />
        {percentage > 0 && (
          <circle
            {...circle}
            className={percentage < 100 ? 'stroke-main-blue' : 'stroke-allergy-yellow'}
            strokeLinecap="round"
            strokeDasharray={`${percentage} 100`}
            style={{ animation: 'fill-ring 2s ease-in-out' }}
          />
        )}
      </svg>
      <div className="relative">
        <BadgeImage imageName={imageName} size={2 * radius} />
      </div>
    </div>
  );
}
