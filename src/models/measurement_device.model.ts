import {
  anything,
  flag,
  integer,
  listOf,
  nested,
  optional,
  record,
  secret,
  text,
  withDefault,
} from './record';

/** One kind of value, such as the systolic pressure. */
export class DataType extends record({
  dataTypeCode: text,
  numDecimal: optional(integer),
}) {}

/** What is measured together: the systolic and the diastolic pressure. */
export class DataTypeGroup extends record({
  dataTypeGroupName: optional(text),
  dataTypeGroupCode: text,
  dataTypeList: withDefault(listOf(nested(() => DataType)), []),
}) {}

/** A device that the server knows, or a kind of measurement that is typed. */
export class MeasurementDeviceModel extends record({
  idDevice: integer,
  /** Twelve hexadecimal digits without colons. */
  mac: text,
  serial: optional(anything),
  pin: secret(optional(anything)),
  /** The name that the device advertises. */
  bltName: optional(text),
  /** A code of `BluetoothDeviceTypeEnum` or, for a typed measurement, of `ManualDeviceTypeEnum`. */
  modelName: text,
  modelDescription: text,
  deviceType: optional(anything),
  deviceInterface: optional(anything),
  validationRequired: optional(anything),
  deviceIdentifier: optional(anything),
  /** The address of its picture, which has a query already. Empty without a picture. */
  modelImage: withDefault(text, ''),
  /** Typed, not read over Bluetooth. */
  manual: flag,
  /** The key of a fitness band, in hexadecimal digits. */
  deviceCode: secret(optional(text)),
  userList: withDefault(listOf(text), []),
  unitList: withDefault(listOf(text), []),
  dataTypeGroupList: withDefault(listOf(nested(() => DataTypeGroup)), []),
}) {}
