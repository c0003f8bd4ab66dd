import { ChangeNotifier } from '@/core/domain/change_notifier';

export interface Point {
  x: number;
  y: number;
}

/** The grid is a square of this side; its dots are numbered from 0, row by row. */
export const gridSize = 300;
export const gridDots: readonly Point[] = Array.from({ length: 9 }, (_, dot) => ({
  x: 50 + 100 * (dot % 3),
  y: 50 + 100 * Math.floor(dot / 3),
}));

/** A line that passes this near takes the dot in. More would take in dots between which it leads. */
const reach = 25;
/** No line leads anywhere yet: the finger means the dot next to it. */
const firstReach = 50;

/** A pattern while it is drawn with a finger, or put together dot by dot. */
export class PatternDrawing extends ChangeNotifier {
  dots: readonly number[] = [];
  /** Where the finger is, while it draws. */
  finger: Point | null = null;
  /** It waits for more dots, or for the word that it is done. */
  isOpen = false;

  start(finger: Point) {
    this.dots = [];
    this.isOpen = true;
    this.draw(finger, finger, firstReach);
  }

  moveTo(finger: Point) {
    if (this.finger) this.draw(this.finger, finger, reach);
  }

  /** Without a finger on the grid, for the keyboard and screen readers. */
  add(dot: number) {
    if (!this.isOpen) this.dots = [];
    this.isOpen = true;
    this.take(dot);
    this.notifyListeners();
  }

  /** Answers the dots in the order drawn. They stay to be seen until the next drawing. */
  finish(): readonly number[] {
    this.isOpen = false;
    this.finger = null;
    this.notifyListeners();
    return this.dots;
  }

  /** A finger moves in leaps: what lies on the way counts too. */
  private draw(from: Point, to: Point, within: number) {
    const passed = gridDots
      .map((dot, index) => ({ index, ...passing(dot, from, to) }))
      .filter(({ distance }) => distance < within)
      .sort((a, b) => a.way - b.way);
    for (const { index } of passed) this.take(index);
    this.finger = to;
    this.notifyListeners();
  }

  private take(dot: number) {
    if (!this.dots.includes(dot)) this.dots = [...this.dots, dot];
  }
}

/** How near the line from one point to another passes, and after which share of its way. */
function passing(dot: Point, from: Point, to: Point) {
  const [x, y] = [to.x - from.x, to.y - from.y];
  const along = (dot.x - from.x) * x + (dot.y - from.y) * y;
  const way = Math.min(1, Math.max(0, along / (x * x + y * y || 1)));
  return { way, distance: Math.hypot(from.x + way * x - dot.x, from.y + way * y - dot.y) };
}
