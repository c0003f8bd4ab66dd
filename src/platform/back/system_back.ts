/** The phone's back button or gesture. */
export interface SystemBack {
  /** Called for each press while the depth is above 1. */
  onBack(handler: () => void): void;
  /** How many screens and dialogs lie on each other; at 1, back leaves the application. */
  setDepth(depth: number): void;
}
