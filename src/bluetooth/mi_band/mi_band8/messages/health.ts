/*
 * Describes what phone and band tell each other about health, as tables that give each field its
 * protobuf number and type. message() turns a table into a reader and writer while the module
 * loads, so a message has to stand above the one that holds it. Health gathers them as branches,
 * and writing puts out just the branches that were given. Numbers may leave gaps but must rise
 * within a table.
 */
import { bool, bytes, double, float, message, uint32 } from './message';
import { HourMinute } from './schedule';

export const UserInfo = message('UserInfo', {
  height: [1, uint32],
  weight: [2, float],
  birthday: [3, uint32],
  gender: [4, uint32],
  maxHeartRate: [5, uint32],
  goalCalories: [6, uint32],
  goalSteps: [7, uint32],
  goalStanding: [9, uint32],
  goalMoving: [11, uint32],
});

/**
 * The zero has to be given to reach the band: `{ unknown1: 0 }` is written as 08 00, `{}` as no
 * bytes at all.
 */
export const ActivitySyncRequestToday = message('ActivitySyncRequestToday', {
  unknown1: [1, uint32],
});

export const Spo2AlarmLow = message('Spo2AlarmLow', {
  alarmLowEnabled: [1, bool],
  alarmLowThreshold: [2, uint32],
});

export const SpO2 = message('SpO2', {
  unknown1: [1, uint32],
  allDayTracking: [2, bool],
  alarmLow: [4, Spo2AlarmLow],
});

export const AdvancedMonitoring = message('AdvancedMonitoring', {
  enabled: [1, bool],
});

export const HeartRateAlarmLow = message('HeartRateAlarmLow', {
  alarmLowEnabled: [1, bool],
  alarmLowThreshold: [2, uint32],
});

/**
 * Here the switch is `disabled`, unlike the `enabled` of StandingReminder or RelaxReminder, so a
 * message without field 1 reads as not disabled.
 */
export const HeartRate = message('HeartRate', {
  disabled: [1, bool],
  interval: [2, uint32],
  alarmHighEnabled: [3, bool],
  alarmHighThreshold: [4, uint32],
  advancedMonitoring: [5, AdvancedMonitoring],
  unknown7: [7, uint32],
  heartRateAlarmLow: [8, HeartRateAlarmLow],
  breathingScore: [9, uint32],
});

export const StandingReminder = message('StandingReminder', {
  enabled: [1, bool],
  start: [2, HourMinute],
  end: [3, HourMinute],
  dnd: [4, bool],
  dndStart: [6, HourMinute],
  dndEnd: [7, HourMinute],
});

export const RelaxReminder = message('RelaxReminder', {
  enabled: [1, bool],
  unknown2: [2, uint32],
});

export const Stress = message('Stress', {
  allDayTracking: [1, bool],
  relaxReminder: [2, RelaxReminder],
});

export const GoalNotification = message('GoalNotification', {
  enabled: [1, bool],
  unknown2: [2, uint32],
});

export const VitalityScore = message('VitalityScore', {
  sevenDay: [1, bool],
  dailyProgress: [2, bool],
});

export const WorkoutStatusWatch = message('WorkoutStatusWatch', {
  timestamp: [1, uint32],
  sport: [3, uint32],
  status: [4, uint32],
  activityFileIds: [5, bytes],
  unknown6: [6, uint32],
  unknown10: [10, uint32],
});

export const WorkoutOpenWatch = message('WorkoutOpenWatch', {
  sport: [1, uint32],
  unknown2: [2, uint32],
});

export const WorkoutOpenReply = message('WorkoutOpenReply', {
  unknown1: [1, uint32],
  unknown2: [2, uint32],
  unknown3: [3, uint32],
});

export const Goal = message('Goal', {
  id: [1, uint32],
});

export const GoalsConfig = message('GoalsConfig', {
  currentGoals: [1, [Goal]],
  supportedGoals: [2, [Goal]],
});

/**
 * A heart rate of 0 and one that was not sent both read as 0. Object.hasOwn on the message tells
 * them apart, since defaults sit on its prototype.
 */
export const RealTimeStats = message('RealTimeStats', {
  steps: [1, uint32],
  calories: [2, uint32],
  unknown3: [3, uint32],
  heartRate: [4, uint32],
  unknown5: [5, uint32],
  standingHours: [6, uint32],
});

/**
 * Coordinates are doubles of eight bytes. The fields from speed on are floats of four, so a value
 * such as 0.1 comes back slightly rounded.
 */
export const WorkoutLocation = message('WorkoutLocation', {
  unknown1: [1, uint32],
  timestamp: [2, uint32],
  longitude: [3, double],
  latitude: [4, double],
  altitude: [5, double],
  speed: [6, float],
  bearing: [7, float],
  horizontalAccuracy: [8, float],
  verticalAccuracy: [9, float],
});

/**
 * Both fields of file ids are plain bytes, not lists: the codec hands them over unsplit, and if
 * one comes twice the later replaces the earlier.
 */
export const Health = message('Health', {
  userInfo: [1, UserInfo],
  activityRequestFileIds: [2, bytes],
  activitySyncAckFileIds: [3, bytes],
  activitySyncRequestToday: [5, ActivitySyncRequestToday],
  spo2: [7, SpO2],
  heartRate: [8, HeartRate],
  standingReminder: [9, StandingReminder],
  stress: [10, Stress],
  goalNotification: [13, GoalNotification],
  vitalityScore: [14, VitalityScore],
  workoutStatusWatch: [20, WorkoutStatusWatch],
  workoutOpenWatch: [25, WorkoutOpenWatch],
  workoutOpenReply: [26, WorkoutOpenReply],
  goalsConfig: [38, GoalsConfig],
  realTimeStats: [39, RealTimeStats],
  workoutLocation: [40, WorkoutLocation],
});
