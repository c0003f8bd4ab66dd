import type { CurrentStream } from '@/utils/event_stream';

export interface BatteryStatus {
  /** In percent. */
  level: number;
  isCharging: boolean;
}

export interface Battery {
  /** Null as long as the phone has not told it. */
  readonly status: CurrentStream<BatteryStatus | null>;
}
