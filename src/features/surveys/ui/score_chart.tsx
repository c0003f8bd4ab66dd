import { lightFormat } from 'date-fns';
import { type PointerEvent, useState } from 'react';
import { StringExtension } from '@/core/extensions/string_extension';
import { AppColors, type HexColor } from '@/resources/app_colors';
import type { ScoreGraph } from '../domain/score_graph';
import type { ScoredSession } from '../domain/score_pages';

// In design units: the plot, with room for the labels at its left and below, and for a tooltip above.
const size = { width: 320, height: 230 };
/** Like the line, and dark enough for small texts. */
const textBlue = 'var(--color-readable-blue)';
const plot = { left: 34, right: 300, top: 34, bottom: 186 };

interface ScoreChartProps {
  graph: ScoreGraph;
  /** Whether a session is the one that is marked. */
  isMarked: (session: ScoredSession) => boolean;
  markColor: HexColor;
}

/** The scores of one page as a line. A touch shows the nearest one. */
export function ScoreChart({ graph, isMarked, markColor }: ScoreChartProps) {
  const { selectedPeriod, touchedSurvey, touchedGraphIndex } = graph;
  const [isTouched, setTouched] = useState(false);
  const sessions = graph.graphPages[selectedPeriod]!;
  const points = graph.graphSpots[selectedPeriod]!.map(({ x, y }) => placeOf(graph, x, y));
  const colorOf = (session: ScoredSession, otherwise = textBlue) =>
    isMarked(session) ? markColor.css : otherwise;

  function touch({ clientX, currentTarget }: PointerEvent) {
    const { left, width } = currentTarget.getBoundingClientRect();
    const x = ((clientX - left) / width) * size.width;
    const distances = points.map((point) => Math.abs(point.x - x));
    graph.setTouchedGraphIndex(distances.indexOf(Math.min(...distances)));
    setTouched(true);
  }

  const touched = isTouched && touchedSurvey && points[touchedGraphIndex];
  return (
    <svg
      viewBox={`0 0 ${size.width} ${size.height}`}
      className="w-full animate-[appear_150ms_linear] touch-pan-y select-none"
      role="img"
      aria-label={sessions.map((session) => `${dayOf(session)}: ${Math.round(session.score)}`).join(', ')}
      onPointerDown={touch}
      onPointerMove={touch}
    >
      <Grid graph={graph} />
      <path d={areaUnder(points)} fill={AppColors.mainBlue10.css} />
      <path d={lineThrough(points)} fill="none" stroke={AppColors.mainBlue.css} strokeWidth="2" />
      {sessions.map((session, index) => {
        const { x, y } = points[index]!;
        return (
          <g key={session.idSession} fill={colorOf(session)} textAnchor="middle">
            <circle cx={x} cy={y} r="5" fill={colorOf(session, AppColors.mainBlue.css)} />
            <text x={x} y={plot.bottom + 18} fontSize="12" fontWeight="600">
              {dayOf(session)}
            </text>
            <text x={x} y={plot.bottom + 32} fontSize="10">
              {lightFormat(submittedAt(session), 'HH:mm')}
            </text>
          </g>
        );
      })}
      {touched && (
        <Tooltip
          {...touched}
          score={sessions[touchedGraphIndex]!.score}
          color={colorOf(sessions[touchedGraphIndex]!)}
        />
      )}
    </svg>
  );
}

interface Point {
  x: number;
  y: number;
}

const submittedAt = ({ dateSubmitted }: ScoredSession) => StringExtension.toLocalDate(dateSubmitted);
const dayOf = (session: ScoredSession) => lightFormat(submittedAt(session), 'd/M');

function heightOf(graph: ScoreGraph, score: number) {
  const [min, max] = [graph.getChartMinY(), graph.getChartMaxY()];
  return plot.bottom - ((score - min) / (max - min)) * (plot.bottom - plot.top);
}

/** A single point stands at the left edge. */
function placeOf(graph: ScoreGraph, index: number, score: number): Point {
  const last = Math.max(1, graph.graphPages[graph.selectedPeriod]!.length - 1);
  return {
    x: plot.left + 14 + (index / last) * (plot.right - plot.left - 14),
    y: heightOf(graph, score),
  };
}

const lineThrough = (points: readonly Point[]) => `M${points.map(({ x, y }) => `${x} ${y}`).join('L')}`;

const areaUnder = (points: readonly Point[]) =>
  `${lineThrough(points)}L${points.at(-1)!.x} ${plot.bottom}L${points[0]!.x} ${plot.bottom}Z`;

function Grid({ graph }: { graph: ScoreGraph }) {
  const [min, max, interval] = [graph.getChartMinY(), graph.getChartMaxY(), graph.getHorizontalInterval()];
  const values = Array.from(
    { length: Math.floor((max - min) / interval) + 1 },
    (_, step) => min + step * interval,
  );
  return values.map((value) => {
    const y = heightOf(graph, value);
    return (
      <g key={value}>
        <line
          x1={plot.left}
          x2={size.width}
          y1={y}
          y2={y}
          stroke={(value === min ? AppColors.mainBlue : AppColors.mainBlue30).css}
        />
        <text x={plot.left - 6} y={y + 4} fontSize="12" textAnchor="end" fill={AppColors.darkBlue75.css}>
          {value}
        </text>
      </g>
    );
  });
}

function Tooltip({ x, y, score, color }: Point & { score: number; color: string }) {
  return (
    <g pointerEvents="none">
      <line x1={x} x2={x} y1={y} y2={plot.bottom} stroke={color} strokeDasharray="4 4" />
      <rect x={x - 18} y={y - 34} width="36" height="24" rx="6" fill={color} />
      <text x={x} y={y - 17} fontSize="14" fontWeight="700" textAnchor="middle" fill="white">
        {Math.round(score)}
      </text>
    </g>
  );
}
