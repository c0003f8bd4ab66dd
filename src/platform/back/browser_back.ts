import type { SystemBack } from './system_back';

const depthHere = () => Number(history.state?.depth ?? 1);

/** A press of the person can end a movement of ours; then it is tried again, but not for ever. */
const mostMoves = 100;

/**
 * Keeps as many entries in the browser's history as there are screens. An entry holds its depth and nothing
 * else. A press has already moved the browser back when it is heard, so refusing it means moving forward again.
 */
export class BrowserBack implements SystemBack {
  private depth = 1;
  private isMoving = false;

  onBack(handler: () => void) {
    addEventListener('popstate', () => {
      if (this.isMoving) return;
      if (depthHere() < this.depth) handler();
      this.follow();
    });
    // After a reload, the entries of the screens that were open are still there.
    this.follow();
  }

  setDepth(depth: number) {
    this.depth = depth;
    this.follow();
  }

  private follow() {
    if (!this.isMoving) this.move().catch(console.warn);
  }

  private async move() {
    this.isMoving = true;
    // A screen that replaces another makes the depth rise and fall at once: only the result counts.
    await Promise.resolve();
    for (let moves = 0; moves < mostMoves && depthHere() !== this.depth; moves += 1) {
      const entry = neighbour(Math.sign(this.depth - depthHere()));
      if (entry) await Promise.allSettled(Object.values(navigation.traverseTo(entry.key)));
      else if (depthHere() < this.depth) history.pushState({ depth: depthHere() + 1 }, '');
      else history.replaceState({ depth: this.depth }, '');
    }
    this.isMoving = false;
  }
}

/** The next entry in this direction, if it belongs to the application that runs now. */
function neighbour(direction: number): NavigationHistoryEntry | undefined {
  const entry = navigation.entries()[navigation.currentEntry!.index + direction];
  return entry?.sameDocument ? entry : undefined;
}
