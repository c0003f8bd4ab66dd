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

/** One that stands among the phone's notifications. */
export interface StandingNotification {
  /** Null where the phone itself has shown a push message. */
  id: number | null;
  /** Of a push message: its data as JSON text, as in those that the application shows for one. */
  payload: string | null;
}

export interface LocalNotifications {
  areEnabled(): Promise<boolean>;
  createChannel(channel: NotificationChannel): Promise<void>;
  /** A notification replaces an earlier one with the same id. */
  show(notification: LocalNotification): Promise<void>;
  /** Takes away those that pass the test, unless they stand for something that goes on. */
  removeWhere(test: (notification: StandingNotification) => boolean): Promise<void>;
  readonly taps: EventStream<NotificationTap>;
  /** The notification whose tap started the application. */
  getLaunchTap(): Promise<NotificationTap | null>;
}
