/*
 * Describes alarms, reminders, sleep mode and world clocks, with Schedule as the root that holds a
 * branch for each action on them. The date and time messages are shared with the health and system
 * tables, which import them from here. The codec checks no calendar ranges, so an hour of 25 would
 * be written as it is.
 */
import { bool, message, string, uint32 } from './message';

/**
 * Errors name this message xiaomi.Date; the constant differs so that it does not hide the global
 * Date.
 */
export const CalendarDate = message('Date', {
  year: [1, uint32],
  month: [2, uint32],
  day: [3, uint32],
});

export const Time = message('Time', {
  hour: [1, uint32],
  minute: [2, uint32],
  second: [3, uint32],
  millisecond: [4, uint32],
});

export const HourMinute = message('HourMinute', {
  hour: [1, uint32],
  minute: [2, uint32],
});

/**
 * Has no id, which is why createAlarm takes it bare while editAlarm takes an Alarm, the same
 * details with an id. Reminders are split in the same way.
 */
export const AlarmDetails = message('AlarmDetails', {
  time: [2, HourMinute],
  repeatMode: [3, uint32],
  repeatFlags: [4, uint32],
  enabled: [5, bool],
  smart: [7, uint32],
});

export const Alarm = message('Alarm', {
  id: [1, uint32],
  alarmDetails: [2, AlarmDetails],
});

export const Alarms = message('Alarms', {
  alarm: [1, [Alarm]],
  maxAlarms: [2, uint32],
  unknown3: [3, uint32],
  unknown4: [4, uint32],
});

/**
 * Each id gets a tag of its own: `[1, 300]` is written as 08 01 08 ac 02. An empty list writes
 * nothing.
 */
export const AlarmDelete = message('AlarmDelete', {
  id: [1, [uint32]],
});

export const SleepModeSchedule = message('SleepModeSchedule', {
  start: [1, HourMinute],
  end: [2, HourMinute],
  unknown3: [3, uint32],
});

export const SleepMode = message('SleepMode', {
  enabled: [1, bool],
  schedule: [2, SleepModeSchedule],
});

export const ReminderDetails = message('ReminderDetails', {
  date: [1, CalendarDate],
  time: [2, Time],
  repeatMode: [3, uint32],
  repeatFlags: [4, uint32],
  title: [5, string],
});

export const Reminder = message('Reminder', {
  id: [1, uint32],
  reminderDetails: [2, ReminderDetails],
});

export const Reminders = message('Reminders', {
  reminder: [1, [Reminder]],
  maxReminders: [2, uint32],
});

export const WorldClocks = message('WorldClocks', {
  worldClock: [1, [string]],
});

export const ReminderDelete = message('ReminderDelete', {
  id: [1, [uint32]],
});

export const Schedule = message('Schedule', {
  alarms: [1, Alarms],
  createAlarm: [2, AlarmDetails],
  editAlarm: [3, Alarm],
  ackId: [4, uint32],
  deleteAlarm: [5, AlarmDelete],
  sleepMode: [9, SleepMode],
  reminders: [10, Reminders],
  worldClocks: [11, WorldClocks],
  worldClockStatus: [13, uint32],
  createReminder: [14, ReminderDetails],
  editReminder: [15, Reminder],
  deleteReminder: [17, ReminderDelete],
});
