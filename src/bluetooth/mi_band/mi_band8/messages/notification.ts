/*
 * Describes the messages about phone notifications: showing and dismissing them, answering them,
 * and asking for their icons. Notification is the root that holds one branch for each of these. A
 * notification is told apart by id, package and key, which NotificationId carries for the branches
 * that refer to one.
 */
import { bool, message, string, uint32 } from './message';

export const NotificationId = message('NotificationId', {
  id: [1, uint32],
  package: [2, string],
  key: [4, string],
});

/**
 * Holds the same id, package and key as NotificationId under other numbers (7, 1 and 12), so the
 * two can't stand in for each other. The timestamp is text here.
 */
export const Notification3 = message('Notification3', {
  package: [1, string],
  appName: [2, string],
  title: [3, string],
  unknown4: [4, string],
  body: [5, string],
  timestamp: [6, string],
  id: [7, uint32],
  isCall: [8, bool],
  repliesAllowed: [11, bool],
  key: [12, string],
  openOnPhone: [13, bool],
});

export const Notification2 = message('Notification2', {
  notification3: [1, Notification3],
});

export const NotificationDismiss = message('NotificationDismiss', {
  notificationId: [1, [NotificationId]],
});

/**
 * The codec does not hold the list to minReplies and maxReplies; whoever fills it must.
 */
export const CannedMessages = message('CannedMessages', {
  minReplies: [1, uint32],
  reply: [2, [string]],
  maxReplies: [3, uint32],
});

export const NotificationReply = message('NotificationReply', {
  unknown1: [1, uint32],
  message: [2, string],
  unknown3: [3, uint32],
  number: [4, string],
});

export const NotificationIconPackage = message('NotificationIconPackage', {
  package: [1, string],
});

export const NotificationIconRequest = message('NotificationIconRequest', {
  unknown1: [1, uint32],
  unknown2: [2, uint32],
  size: [3, uint32],
});

export const Notification = message('Notification', {
  openOnPhone: [2, NotificationId],
  notification2: [3, Notification2],
  notificationDismiss: [4, NotificationDismiss],
  screenOnOnNotifications: [7, bool],
  unknown8: [8, uint32],
  cannedMessages: [9, CannedMessages],
  notificationReply: [12, NotificationReply],
  notificationReplyStatus: [13, uint32],
  notificationIconReply: [14, NotificationIconPackage],
  notificationIconRequest: [15, NotificationIconRequest],
  notificationIconQuery: [16, NotificationIconPackage],
});
