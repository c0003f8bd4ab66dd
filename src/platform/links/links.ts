import type { EventStream } from '@/utils/event_stream';

/** Links that open the application or reach it while it runs. */
export interface Links {
  getInitialLink(): Promise<string | null>;
  readonly links: EventStream<string>;
}

export interface Intent {
  action: string | null;
  extras: unknown;
}

/** Requests of other applications on the phone. */
export interface Intents {
  getInitialIntent(): Promise<Intent | null>;
  readonly intents: EventStream<Intent>;
}

/** Files that other applications hand over. */
export interface SharedFiles {
  getInitialFiles(): Promise<File[]>;
  readonly files: EventStream<File[]>;
}
