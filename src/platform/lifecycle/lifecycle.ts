import type { CurrentStream } from '@/utils/event_stream';

export type LifecycleState = 'resumed' | 'inactive' | 'hidden' | 'paused' | 'detached';

export interface Lifecycle {
  readonly state: CurrentStream<LifecycleState>;
}
