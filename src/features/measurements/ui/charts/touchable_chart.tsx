import type { MouseEvent, ReactNode } from 'react';

/** Something on a chart that can be looked at on its own: a bar, or what was measured at one time. */
export interface ChartStop {
  /** Its place in the drawing. */
  x: number;
  /** What it says, for those who can't see it. */
  description: string;
}

interface TouchableChartProps {
  /** What the chart is about. */
  label: string;
  /** Of the drawing, in design units. */
  width: number;
  height: number;
  stops: readonly ChartStop[];
  /** The position of the stop that is looked at, or -1. */
  touched: number;
  onTouch: (position: number) => void;
  children: ReactNode;
}

/** A drawing of which a finger chooses the nearest stop. For keys and screen readers it is a slider. */
export function TouchableChart(props: TouchableChartProps) {
  const { label, width, height, stops, touched, onTouch, children } = props;

  function touch({ clientX, currentTarget }: MouseEvent) {
    const box = currentTarget.getBoundingClientRect();
    const x = ((clientX - box.left) / box.width) * width;
    const distances = stops.map((stop) => Math.abs(stop.x - x));
    onTouch(distances.indexOf(Math.min(...distances)));
  }

  const last = stops.length - 1;
  const current = touched === -1 ? last : touched;
  return (
    <div className="relative rounded-8 has-focus-visible:outline-2 has-focus-visible:outline-dark-blue">
      <input
        type="range"
        className="sr-only"
        aria-label={label}
        aria-valuetext={stops[current]?.description}
        min={0}
        max={last}
        value={current}
        onChange={({ target }) => onTouch(target.valueAsNumber)}
      />
      <svg
        viewBox={`0 0 ${width} ${height}`}
        className="block w-full animate-[appear_150ms_linear] select-none"
        aria-hidden="true"
        onClick={touch}
      >
        {children}
      </svg>
    </div>
  );
}
