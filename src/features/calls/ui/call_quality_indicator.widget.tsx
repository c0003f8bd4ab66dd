import { CallQuality, type CallStatistics } from '../domain/call_statistics';

const positions = [0, 1, 2, 3];

/** How many bars are filled, and with what. */
const looks: Record<CallQuality, { bars: number; fill: string }> = {
  bad: { bars: 1, fill: 'bg-error-red' },
  minimum: { bars: 2, fill: 'bg-alert-yellow' },
  recommended: { bars: 3, fill: 'bg-alert-yellow' },
  good: { bars: 4, fill: 'bg-good-green' },
  unknown: { bars: 0, fill: '' },
};

/** How good the way to the other phone is, and how much the pictures take of it. */
export function CallQualityIndicatorWidget({ statistics }: { statistics: CallStatistics }) {
  const { callQuality, incomingKbps, outgoingKbps } = statistics;
  const { bars, fill } = looks[callQuality];
  return (
    <div className="flex items-end gap-8 p-12 text-12 text-white [text-shadow:0_0_3px_black]">
      <span
        className="flex items-end gap-2"
        role="img"
        aria-label={callQuality === CallQuality.unknown ? '–' : `${bars} / ${positions.length}`}
      >
        {positions.map((position) => (
          <span
            key={position}
            className={`w-4 border border-white ${position < bars ? fill : ''}`}
            style={{ height: `calc(var(--unit) * ${5 + 2.5 * position})` }}
          />
        ))}
      </span>
      <span>{`in: ${incomingKbps ?? '--'} kbps`}</span>
      <span>{`out: ${outgoingKbps ?? '--'} kbps`}</span>
    </div>
  );
}
