import type { EcgPoint, EcgWaveModel } from '@/models/ecg_wave.model';
import { type Ink, PdfDocument, type PdfPage } from './pdf_document';

const millimetre = 72 / 25.4;
/** Doctors usually read ECGs at 25 mm/s and 10 mm/mV. These scales differ, so each page names them. */
const mmPerSecond = 10;
const mmPerMv = 25;
const second = mmPerSecond * millimetre;
const millivolt = mmPerMv * millimetre;

const pageWidth = 297 * millimetre;
const pageHeight = 210 * millimetre;
const margin = 18 * millimetre;
const smallSquare = millimetre;
const bigSquare = 5 * millimetre;

// Only whole squares: 52 across and 34 down.
const columns = Math.floor((pageWidth - 2 * margin) / bigSquare);
const rows = Math.floor((pageHeight - 2 * margin) / bigSquare);
const grid = {
  left: margin,
  right: margin + columns * bigSquare,
  top: pageHeight - margin,
  bottom: pageHeight - margin - rows * bigSquare,
};

/** From the lower edge of one trace's band to that of the next: one millivolt up and down, and a square between. */
const bandHeight = bigSquare + 2 * millivolt;
const bandsOnPage = Math.floor((grid.top - grid.bottom) / bandHeight);
const middleBand = 2;
const traceStart = grid.left + 0.4 * second;
/** What one part of a trace can hold. */
const secondsInBand = (grid.right - traceStart) / second;

const black: Ink = [0, 0, 0];
const grey: Ink = [110, 110, 110];
const pink: Ink = [238, 151, 179];
const red: Ink = [254, 55, 83];

/** One lead, with what is left to draw of it. */
interface Trace {
  readonly lead: string;
  points: readonly EcgPoint[];
  /** The moment at the left end of the next part, where that isn't the next point's. */
  resumesAt?: number;
}

/** What is drawn of a trace at once. */
interface TracePart {
  readonly points: readonly EcgPoint[];
  /** The moment at its left end, in seconds. */
  readonly start: number;
}

/** Draws ECGs as doctors read them: on squared paper, with a calibration pulse before each part of a trace. */
export const EcgPdfCreator = {
  /** Several leads follow each other down the page; a single one has a page for each part. */
  async generatePDF(waves: readonly EcgWaveModel[]): Promise<File> {
    const traces: Trace[] = waves.filter(({ points }) => points.length > 0).map((wave) => ({ ...wave }));
    if (traces.length === 0) throw new Error('There is nothing in the recording');
    const document = new PdfDocument(pageWidth, pageHeight);
    let page = newPage(document);
    let band = 0;
    let current = 0;
    for (;;) {
      if (band === bandsOnPage) {
        page = newPage(document);
        band = 0;
      }
      band += 1;
      const trace = traces[current];
      const part = takePart(trace);
      // Two thirds of its page are empty: there is room for high heartbeats.
      const isAlone =
        band === 1 && traces.every(({ points }, index) => index === current || points.length === 0);
      if (isAlone && !fits(part, baselineOf(band))) band = middleBand;
      drawTrace(page, trace.lead, part, baselineOf(band));
      const next = nextTrace(traces, current);
      if (next === undefined) break;
      if (next === current) band = bandsOnPage;
      current = next;
    }
    return document.toFile('ecg.pdf');
  },
};

const baselineOf = (band: number) => grid.top - band * bandHeight + millivolt;

const fits = ({ points }: TracePart, baseline: number) =>
  points.every(({ y }) => baseline + y * millivolt <= grid.top);

/** The other leads come first. */
function nextTrace(traces: readonly Trace[], current: number) {
  const inTurn = traces.map((_, index) => (current + 1 + index) % traces.length);
  return inTurn.find((index) => traces[index].points.length > 0);
}

function newPage(document: PdfDocument): PdfPage {
  const page = document.addPage();
  drawSquares(page, smallSquare, pink, 0.1);
  drawSquares(page, bigSquare, red, 0.5);
  page.drawText(
    `${mmPerSecond} mm/sec    ${mmPerMv} mm/mV`,
    [grid.left + smallSquare, grid.bottom + smallSquare],
    8,
  );
  return page;
}

function drawSquares(page: PdfPage, edge: number, ink: Ink, width: number) {
  page.setPen(ink, width);
  const { left, right, top, bottom } = grid;
  const count = (length: number) => Math.round(length / edge) + 1;
  for (let column = 0; column < count(right - left); column++) {
    const x = left + column * edge;
    page.drawLine([
      [x, top],
      [x, bottom],
    ]);
  }
  for (let row = 0; row < count(top - bottom); row++) {
    const y = top - row * edge;
    page.drawLine([
      [left, y],
      [right, y],
    ]);
  }
}

/** As much as fits between the edges of the grid. */
function takePart(trace: Trace): TracePart {
  const { points, resumesAt: start = points[0].x } = trace;
  const edge = points.findIndex(({ x }) => traceStart + (x - start) * second >= grid.right);
  // The point that reaches the edge still belongs to this part, unless a gap lies before it.
  const count = edge === -1 ? points.length : edge + (points[edge].isAfterGap ? 0 : 1);
  trace.points = points.slice(count);
  trace.resumesAt = trace.points[0]?.isAfterGap ? start + secondsInBand : undefined;
  return { points: points.slice(0, count), start };
}

function drawTrace(page: PdfPage, lead: string, { points, start }: TracePart, baseline: number) {
  const { left, bottom } = grid;
  page.setPen(black, 0.5);
  page.drawLine([
    [left, baseline],
    [left + 0.1 * second, baseline],
    [left + 0.1 * second, baseline + millivolt],
    [left + 0.3 * second, baseline + millivolt],
    [left + 0.3 * second, baseline],
  ]);
  page.drawText(lead, [traceStart - 0.3 * second, baseline + 1.2 * millivolt - smallSquare], 12);

  for (const stroke of strokesOf(points)) {
    // Without a signal the line lies on one of the red ones: it has to cover that.
    if (stroke.isLeadOff) page.setPen(grey, 1);
    else page.setPen(black, 0.5);
    page.drawLine(
      stroke.points.map(({ x, y }) => [traceStart + (x - start) * second, baseline + y * millivolt]),
    );
  }
  if (points.some(({ isLeadOff }) => isLeadOff)) {
    page.drawText('grey: finger off the recorder', [left + 8 * bigSquare, bottom + smallSquare], 8);
  }
}

interface Stroke {
  isLeadOff: boolean;
  readonly points: EcgPoint[];
}

/** The line is interrupted where something is missing, and changes its colour where a finger was lifted. */
function strokesOf(points: readonly EcgPoint[]): Stroke[] {
  const strokes: Stroke[] = [];
  for (const [index, point] of points.entries()) {
    const last = points[index - 1];
    const stroke = strokes.at(-1);
    if (!stroke || point.isAfterGap) {
      strokes.push({ isLeadOff: Boolean(point.isLeadOff), points: [point] });
      continue;
    }
    const isLeadOff = Boolean(last.isLeadOff || point.isLeadOff);
    if (stroke.isLeadOff === isLeadOff) stroke.points.push(point);
    else strokes.push({ isLeadOff, points: [last, point] });
  }
  return strokes;
}
