import type { CurrentStream } from '@/utils/event_stream';

export type NetworkKind = 'wifi' | 'mobile' | 'ethernet' | 'bluetooth' | 'vpn' | 'other' | 'none';

export interface Connectivity {
  readonly kind: CurrentStream<NetworkKind>;
}
