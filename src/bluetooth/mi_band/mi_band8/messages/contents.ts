/*
 * Describes the contents of commands for watch faces, calendar, music, contacts and uploads, each
 * field by its number and type. Small messages are nested in larger ones, and the outermost of
 * each area becomes a field of Command. A message must stand above those that use it, because the
 * constants are evaluated in order.
 */
import { bool, bytes, message, string, uint32 } from './message';

export const WatchfaceInfo = message('WatchfaceInfo', {
  id: [1, string],
  name: [2, string],
  active: [3, bool],
  canDelete: [4, bool],
  unknown5: [5, uint32],
  unknown6: [6, uint32],
  unknown11: [11, uint32],
});

/**
 * A type in brackets stands for a list of such messages.
 */
export const WatchfaceList = message('WatchfaceList', {
  watchface: [1, [WatchfaceInfo]],
});

export const WatchfaceInstallStart = message('WatchfaceInstallStart', {
  id: [1, string],
  size: [2, uint32],
});

export const WatchfaceInstallFinish = message('WatchfaceInstallFinish', {
  id: [1, string],
  unknown2: [2, uint32],
  unknown3: [3, uint32],
  unknown4: [4, uint32],
});

export const Watchface = message('Watchface', {
  watchfaceList: [1, WatchfaceList],
  watchfaceId: [2, string],
  ack: [4, uint32],
  installStatus: [5, uint32],
  watchfaceInstallStart: [6, WatchfaceInstallStart],
  watchfaceInstallFinish: [7, WatchfaceInstallFinish],
});

/**
 * Start and end are plain numbers of 32 bits: the milliseconds of a present-day Date would not
 * fit.
 */
export const CalendarEvent = message('CalendarEvent', {
  title: [1, string],
  description: [2, string],
  location: [3, string],
  start: [4, uint32],
  end: [5, uint32],
  allDay: [6, bool],
  notifyMinutesBefore: [7, uint32],
});

export const CalendarSync = message('CalendarSync', {
  event: [1, [CalendarEvent]],
  disabled: [2, bool],
});

export const Calendar = message('Calendar', {
  calendarSync: [2, CalendarSync],
});

/**
 * The numbers have gaps, here after 2, so a field's number can't be told from its place in the
 * list.
 */
export const MusicInfo = message('MusicInfo', {
  state: [1, uint32],
  volume: [2, uint32],
  track: [4, string],
  artist: [5, string],
  position: [6, uint32],
  duration: [7, uint32],
});

export const MediaKey = message('MediaKey', {
  key: [1, uint32],
  volume: [2, uint32],
});

export const Music = message('Music', {
  musicInfo: [1, MusicInfo],
  mediaKey: [2, MediaKey],
});

export const ContactInfo = message('ContactInfo', {
  displayName: [1, string],
  phoneNumber: [2, string],
});

export const ContactList = message('ContactList', {
  contactInfo: [1, [ContactInfo]],
});

/**
 * A single contact and a whole list have fields of their own, both built on ContactInfo.
 */
export const Phonebook = message('Phonebook', {
  requestedPhoneNumber: [2, string],
  contactInfo: [3, ContactInfo],
  contactList: [4, ContactList],
});

export const DataUploadRequest = message('DataUploadRequest', {
  type: [1, uint32],
  md5sum: [2, bytes],
  size: [3, uint32],
});

/**
 * The checksum is field 1 here but field 2 in the request.
 */
export const DataUploadAck = message('DataUploadAck', {
  md5sum: [1, bytes],
  unknown2: [2, uint32],
  resumePosition: [4, uint32],
  chunkSize: [5, uint32],
});

export const DataUpload = message('DataUpload', {
  dataUploadRequest: [1, DataUploadRequest],
  dataUploadAck: [2, DataUploadAck],
});
