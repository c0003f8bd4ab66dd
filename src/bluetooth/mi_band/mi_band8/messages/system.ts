/*
 * Describes the messages about the device itself: power, clock, display, widgets, vibration,
 * firmware and the settings shared with the phone. System is the root, and a reader follows its
 * branches down, as in system.power.battery.level. Branches that were not sent can be followed
 * too, and end in zeros, empty texts and empty lists.
 */
import { bool, message, sint32, string, uint32 } from './message';
import { CalendarDate, Time } from './schedule';

/**
 * The time has to be in seconds to fit: 1,700,000,000 is below the uint32 limit of 4,294,967,295,
 * but the same moment in milliseconds is far above it and makes writing throw.
 */
export const LastCharge = message('LastCharge', {
  state: [1, uint32],
  timestampSeconds: [2, uint32],
});

export const Battery = message('Battery', {
  level: [1, uint32],
  state: [2, uint32],
  lastCharge: [3, LastCharge],
});

export const Power = message('Power', {
  battery: [1, Battery],
});

export const DeviceInfo = message('DeviceInfo', {
  serialNumber: [1, string],
  firmware: [2, string],
  unknown3: [3, string],
  model: [4, string],
});

/**
 * Offsets are signed because zones west of Greenwich lie below zero, which uint32 would refuse. An
 * offset of -4 is written as 7.
 */
export const TimeZone = message('TimeZone', {
  zoneOffset: [1, sint32],
  dstOffset: [2, sint32],
  name: [3, string],
});

/**
 * `isNot24hour` is turned round: a clock without this field reads as false, the same as one that
 * was sent with 24 hours.
 */
export const Clock = message('Clock', {
  date: [1, CalendarDate],
  time: [2, Time],
  timezone: [3, TimeZone],
  isNot24hour: [4, bool],
});

/**
 * `isSettings` is a number in spite of its name, so it reads as 0 or 1 and not as false or true.
 */
export const DisplayItem = message('DisplayItem', {
  code: [1, string],
  name: [2, string],
  disabled: [3, bool],
  isSettings: [4, uint32],
  unknown5: [5, uint32],
  inMoreSection: [6, bool],
});

export const DisplayItems = message('DisplayItems', {
  displayItem: [1, [DisplayItem]],
});

export const DoNotDisturb = message('DoNotDisturb', {
  status: [1, uint32],
});

export const WorkoutType = message('WorkoutType', {
  type: [1, uint32],
  unknown2: [2, uint32],
});

export const WorkoutTypes = message('WorkoutTypes', {
  workoutType: [1, [WorkoutType]],
  unknown2: [2, uint32],
});

export const Camera = message('Camera', {
  enabled: [1, bool],
});

export const FirmwareInstallRequest = message('FirmwareInstallRequest', {
  unknown1: [1, uint32],
  unknown2: [2, uint32],
  version: [3, string],
  md5: [4, string],
});

export const FirmwareInstallResponse = message('FirmwareInstallResponse', {
  status: [1, uint32],
});

export const Password = message('Password', {
  state: [1, uint32],
  password: [2, string],
  unknown3: [3, uint32],
});

export const Language = message('Language', {
  code: [1, string],
});

/**
 * The same part stands in two lists: under number 3 within a WidgetScreen, and under number 1 in
 * WidgetParts.
 */
export const WidgetPart = message('WidgetPart', {
  type: [1, uint32],
  function: [2, uint32],
  id: [3, uint32],
  title: [4, string],
  subType: [5, uint32],
  appId: [6, string],
  unknown7: [7, string],
});

export const WidgetScreen = message('WidgetScreen', {
  id: [1, uint32],
  layout: [2, uint32],
  widgetPart: [3, [WidgetPart]],
});

export const WidgetsCapabilities = message('WidgetsCapabilities', {
  minWidgets: [1, uint32],
  maxWidgets: [2, uint32],
  supportedLayoutStyles: [3, uint32],
});

/**
 * `isFullList` is a number too; a strict comparison with true would never hold.
 */
export const WidgetScreens = message('WidgetScreens', {
  widgetScreen: [1, [WidgetScreen]],
  isFullList: [2, uint32],
  widgetsCapabilities: [3, WidgetsCapabilities],
});

export const WidgetParts = message('WidgetParts', {
  widgetPart: [1, [WidgetPart]],
});

export const MiscSettingGet = message('MiscSettingGet', {
  setting: [1, uint32],
});

export const MiscNotificationSettings = message('MiscNotificationSettings', {
  wakeScreen: [1, uint32],
  onlyWhenPhoneLocked: [2, uint32],
});

export const DndSync = message('DndSync', {
  enabled: [1, uint32],
});

export const WearingMode = message('WearingMode', {
  mode: [1, uint32],
});

/**
 * Settings that are left out are not written: `{ wearingMode: { mode: 1 } }` gives 1a 02 08 01 and
 * says nothing of the other two.
 */
export const MiscSettingSet = message('MiscSettingSet', {
  miscNotificationSettings: [1, MiscNotificationSettings],
  dndSync: [2, DndSync],
  wearingMode: [3, WearingMode],
});

export const PhoneSilentModeGet = message('PhoneSilentModeGet', {
  unknown1: [1, uint32],
});

/**
 * To switch silence off, false must be given, which is written as 08 00. An empty message reads
 * the same but carries no bytes.
 */
export const PhoneSilentMode = message('PhoneSilentMode', {
  silent: [1, bool],
});

export const PhoneSilentModeSet = message('PhoneSilentModeSet', {
  phoneSilentMode: [1, PhoneSilentMode],
});

export const VibrationNotificationType = message('VibrationNotificationType', {
  notificationType: [1, uint32],
  preset: [2, uint32],
});

/**
 * One step of a pattern. The lists that hold it keep their order, and `{ vibrate: 1, ms: 300 }` is
 * written as 08 01 10 ac 02.
 */
export const Vibration = message('Vibration', {
  vibrate: [1, uint32],
  ms: [2, uint32],
});

export const CustomVibrationPattern = message('CustomVibrationPattern', {
  id: [1, uint32],
  name: [2, string],
  vibration: [3, [Vibration]],
  unknown4: [4, uint32],
});

export const VibrationPatterns = message('VibrationPatterns', {
  notificationType: [1, [VibrationNotificationType]],
  unknown2: [2, uint32],
  customVibrationPattern: [3, [CustomVibrationPattern]],
});

export const VibrationTest = message('VibrationTest', {
  vibration: [1, [Vibration]],
});

export const VibrationPatternAck = message('VibrationPatternAck', {
  status: [1, uint32],
});

export const DeviceActivityState = message('DeviceActivityState', {
  activityType: [1, uint32],
  currentActivityState: [2, uint32],
});

export const BasicDeviceState = message('BasicDeviceState', {
  isCharging: [1, bool],
  batteryLevel: [2, uint32],
  isWorn: [3, bool],
  isUserAsleep: [4, bool],
  activityState: [5, DeviceActivityState],
});

/**
 * Not interchangeable with BasicDeviceState, though the numbers run alike: field 2 is the battery
 * level there and the wearing state here. Both are varints, so reading with the wrong table would
 * not fail but give wrong values.
 */
export const DeviceState = message('DeviceState', {
  chargingState: [1, uint32],
  wearingState: [2, uint32],
  sleepState: [3, uint32],
  warningState: [4, uint32],
  activityState: [5, DeviceActivityState],
});

/**
 * `findDevice` is a bare number among messages, and a 0 that is given is written like any other
 * value.
 */
export const System = message('System', {
  power: [2, Power],
  deviceInfo: [3, DeviceInfo],
  clock: [4, Clock],
  findDevice: [5, uint32],
  displayItems: [10, DisplayItems],
  dndStatus: [11, DoNotDisturb],
  workoutTypes: [14, WorkoutTypes],
  camera: [15, Camera],
  firmwareInstallRequest: [16, FirmwareInstallRequest],
  firmwareInstallResponse: [17, FirmwareInstallResponse],
  password: [19, Password],
  language: [20, Language],
  widgetScreens: [28, WidgetScreens],
  widgetParts: [29, WidgetParts],
  miscSettingGet: [34, MiscSettingGet],
  miscSettingSet: [35, MiscSettingSet],
  phoneSilentModeGet: [36, PhoneSilentModeGet],
  phoneSilentModeSet: [37, PhoneSilentModeSet],
  vibrationPatterns: [38, VibrationPatterns],
  vibrationSetPreset: [39, VibrationNotificationType],
  vibrationPatternCreate: [40, CustomVibrationPattern],
  vibrationTestCustom: [41, VibrationTest],
  vibrationPatternAck: [43, VibrationPatternAck],
  basicDeviceState: [48, BasicDeviceState],
  deviceState: [49, DeviceState],
});
