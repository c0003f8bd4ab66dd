import type { EventStream } from '@/utils/event_stream';

/** The application can be open more than once on one phone. Its windows share the stores, and nothing else. */
export interface Windows {
  /** Another window has changed who is signed in, or has come to the front: as whom they act there counts now. */
  readonly sessionChanges: EventStream<void>;
  /** Tells the other windows so, once the stores know it. */
  tellSessionChange(): void;
  /** Another window has recorded what became of a task: it must not be asked for here too. */
  readonly outcomes: EventStream<void>;
  tellOutcome(): void;
  /** Work on the stored session: no two windows do it at once. */
  withSession<T>(work: () => Promise<T>): Promise<T>;
}
