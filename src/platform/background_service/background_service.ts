import type { EventStream } from '@/utils/event_stream';
import type { LocalNotification } from '../notifications/local_notifications';

export interface ServiceConfiguration {
  /** The phone starts the service by itself when it has been switched on. */
  startsOnBoot: boolean;
  /** Stands for as long as the service runs. What the service shows under the same number takes its place. */
  notification: LocalNotification;
}

/** One that the server has taken from the service. */
export interface SentReading {
  /** Its first data type, such as "SYS". */
  readonly dataType: string;
  /** When it was measured: local time without a zone. */
  readonly date: string;
  /** From a fitness band or a health store: nobody has just measured it. */
  readonly isRecorded: boolean;
}

/**
 * Runs the part of the application that works while it is not on screen. That has a context of its own, which meets the
 * application only in the stores.
 */
export interface BackgroundService {
  /** It goes on when the application is closed. */
  readonly outlivesApplication: boolean;
  configure(configuration: ServiceConfiguration): Promise<void>;
  /** Answers whether it runs then. */
  start(): Promise<boolean>;
  isRunning(): Promise<boolean>;
  /** Tells the running service to end. */
  requestStop(): void;
  /** The server has taken what the service has measured. */
  readonly readingsSent: EventStream<readonly SentReading[]>;
}

/** The running service's own side. */
export interface ServiceInstance {
  readonly stopRequests: EventStream<void>;
  tellReadingsSent(readings: readonly SentReading[]): void;
  /** Ends this context at once. */
  stop(): void;
}
