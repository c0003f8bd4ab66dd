const looks = {
  critical: { text: 'text-alert', disc: 'bg-error-red/15' },
  alert: { text: 'text-readable-yellow', disc: 'bg-alert-yellow/15' },
  good: { text: 'text-readable-green', disc: 'bg-good-green/15' },
  open: { text: 'text-readable-blue', disc: 'bg-main-blue/15' },
  missed: { text: 'text-dark-blue', disc: 'bg-dark-blue/15' },
} as const;

interface CounterProps {
  count: number;
  label: string;
  look: keyof typeof looks;
}

/** How many there are of one kind, above a list of them all. It is as wide as its longest word. */
export const Counter = ({ count, label, look }: CounterProps) => (
  <div
    className={`flex w-min min-w-100 flex-col items-center gap-4 text-center font-semibold ${looks[look].text}`}
  >
    <span className={`grid size-48 place-items-center rounded-48 text-18 ${looks[look].disc}`}>
      {count > 99 ? '+99' : count}
    </span>
    <span className="text-14 leading-tight">{label}</span>
  </div>
);
