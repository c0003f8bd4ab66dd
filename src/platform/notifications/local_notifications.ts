import type { EventStream } from '@/utils/event_stream';

export interface NotificationChannel {
  id: string;
  name: string;
  description: string;
  importance: 'high' | 'maximum';
}

export interface LocalNotification {
  id: number;
  title: string;
  body: string | null;
  color: string;
  channelId: string;
  channelName: string;
  /** "minimal" draws nobody's attention. */
  importance: 'minimal' | 'high' | 'maximum';
  hasSound: boolean;
  /** It stands for something that goes on: the person can't swipe it away. */
  isOngoing?: boolean;
  payload: string;
}

export interface NotificationTap {
  id: number;
  payload: string | null;
}

export interface LocalNotifications {
  areEnabled(): Promise<boolean>;
  createChannel(channel: NotificationChannel): Promise<void>;
  /** A notification replaces an earlier one with the same id. */
  show(notification: LocalNotification): Promise<void>;
  readonly taps: EventStream<NotificationTap>;
  /** The notification whose tap started the application. */
  getLaunchTap(): Promise<NotificationTap | null>;
}
