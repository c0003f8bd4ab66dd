import { useLayoutEffect, useRef } from 'react';

// In tenths of a degree: what the pointer can show.
const [lowest, highest] = [348, 450];
/** Below the pointer there is room for a few more. */
const ticksBelow = 7;
const tenths = Array.from({ length: highest - lowest + ticksBelow + 1 }, (_, index) => highest - index);

interface TemperatureRulerProps {
  value: string;
  onTurn: (value: string) => void;
}

/** A thermometer's scale to drag. It follows what is typed; the field says the same to those who can't see. */
export function TemperatureRuler({ value, onTurn }: TemperatureRulerProps) {
  const ruler = useRef<HTMLDivElement>(null);
  /** What the pointer stands at. */
  const shown = useRef(0);

  useLayoutEffect(() => {
    const tenth = Math.min(Math.max(lowest, Math.round(Number(value) * 10)), highest);
    if (tenth === shown.current) return;
    shown.current = tenth;
    ruler.current!.scrollTop = (highest - tenth) * spacing(ruler.current!);
  }, [value]);

  function onScroll() {
    const tenth = highest - Math.round(ruler.current!.scrollTop / spacing(ruler.current!));
    // The ruler has followed the field.
    if (tenth === shown.current) return;
    shown.current = tenth;
    onTurn((tenth / 10).toFixed(1));
  }

  return (
    <div className="relative h-157 w-80" aria-hidden="true">
      <div
        ref={ruler}
        className="h-full overflow-y-scroll overscroll-contain pt-73.5 pb-3.5 [scrollbar-width:none]"
        tabIndex={-1}
        onScroll={onScroll}
      >
        {tenths.map((tenth) => (
          <Tick key={tenth} tenth={tenth} />
        ))}
      </div>
      <span className="pointer-events-none absolute top-77 right-0 h-3 w-40 rounded-3 bg-readable-blue" />
    </div>
  );
}

function Tick({ tenth }: { tenth: number }) {
  const isWhole = tenth % 10 === 0;
  const length = tenth % 5 === 0 ? 'w-30' : 'w-20';
  return (
    <div className="flex h-10 items-center gap-10">
      <span className="w-30 text-15 text-dark-blue/75 leading-none">{isWhole && `${tenth / 10}°`}</span>
      <span className={`h-2 bg-dark-blue/30 ${isWhole ? 'w-40' : length}`} />
    </div>
  );
}

const spacing = ({ firstElementChild }: HTMLElement) => firstElementChild!.getBoundingClientRect().height;
