import { type PointerEvent, useRef, useState } from 'react';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { gridDots, gridSize, PatternDrawing } from '../domain/pattern_drawing';

interface PatternGridProps {
  onStart: () => void;
  /** Receives the numbers of the dots when the finger lifts. */
  onDrawn: (dots: readonly number[]) => void;
  isWrong: boolean;
}

/** Nine dots on which a pattern is drawn with a finger. The dots can also be pressed one by one by the keyboard. */
export function PatternGrid({ onStart, onDrawn, isWrong }: PatternGridProps) {
  const texts = useLocalizations();
  const drawing = useController(useState(() => new PatternDrawing())[0]);
  const grid = useRef<HTMLDivElement>(null);
  const { dots, finger, isOpen } = drawing;

  const place = ({ clientX, clientY }: PointerEvent) => {
    const { left, top, width } = grid.current!.getBoundingClientRect();
    const scale = gridSize / width;
    return { x: (clientX - left) * scale, y: (clientY - top) * scale };
  };

  function start(event: PointerEvent) {
    // A palm or a second finger draws nothing.
    if (!event.isPrimary || event.button !== 0) return;
    grid.current!.setPointerCapture(event.pointerId);
    onStart();
    drawing.start(place(event));
  }

  function add(dot: number) {
    if (!isOpen) onStart();
    drawing.add(dot);
  }

  function finish() {
    const drawn = drawing.finish();
    if (drawn.length > 0) onDrawn(drawn);
  }

  return (
    <>
      <div
        ref={grid}
        className="relative grid size-300 shrink-0 touch-none select-none grid-cols-3"
        onPointerDown={start}
        onPointerMove={(event) => event.isPrimary && drawing.moveTo(place(event))}
        onPointerUp={() => finger && finish()}
        onPointerCancel={() => finger && drawing.finish()}
      >
        <Line drawing={drawing} isWrong={isWrong} />
        {gridDots.map((_, dot) => (
          <button
            // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its number.
            key={dot}
            type="button"
            className="rounded-50"
            aria-label={texts.textWithVariables('localAuthScreen.dot', { dotNumber: dot + 1 })}
            aria-pressed={isOpen && dots.includes(dot)}
            onClick={({ detail }) => detail === 0 && add(dot)}
          />
        ))}
      </div>
      <div className="min-h-56">
        {isOpen && !finger && (
          <button
            type="button"
            className="min-h-48 rounded-48 bg-white px-32 font-bold text-alt-black"
            onClick={finish}
          >
            {texts.text('localAuthScreen.patternDone')}
          </button>
        )}
      </div>
    </>
  );
}

/** The dots and the line through them. What was drawn last is seen for a moment longer. */
function Line({ drawing: { dots, finger, isOpen }, isWrong }: { drawing: PatternDrawing; isWrong: boolean }) {
  const corners = [...dots.map((dot) => gridDots[dot]), ...(finger && dots.length > 0 ? [finger] : [])];
  return (
    <svg
      className="pointer-events-none absolute inset-0 size-full overflow-visible"
      viewBox={`0 0 ${gridSize} ${gridSize}`}
      fill="currentColor"
      aria-hidden="true"
    >
      {gridDots.map(({ x, y }) => (
        <circle key={`${x} ${y}`} cx={x} cy={y} r="9" />
      ))}
      <g
        className={`${isOpen ? '' : 'animate-[fade-out_300ms_500ms_forwards]'} ${isWrong ? 'text-red-300' : 'text-main-blue'}`}
      >
        <polyline
          points={corners.map(({ x, y }) => `${x},${y}`).join(' ')}
          fill="none"
          stroke="currentColor"
          strokeWidth="8"
          strokeLinecap="round"
          strokeLinejoin="round"
        />
        {dots.map((dot) => (
          <g key={dot}>
            <circle cx={gridDots[dot].x} cy={gridDots[dot].y} r="32" opacity="0.35" />
            <circle cx={gridDots[dot].x} cy={gridDots[dot].y} r="14" />
          </g>
        ))}
      </g>
    </svg>
  );
}
