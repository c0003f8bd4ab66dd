import { DataType } from '@/models/health_connect_data_type';
import { HealthDataType } from '@/models/health_data_type';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import { AppColors } from './app_colors';
import type { ImageAsset } from './image_assets';
import { type DataTypeCode, type MeasurementLabel, measurementGroups } from './measurement_groups';

/** Codes come from the server, so that one may be missing from a map. */
type ByCode<T> = Readonly<Partial<Record<string, T>>>;

const groups = Object.entries(measurementGroups);

const groupOf = (code: string) => {
  const type = ManualDeviceTypeEnum.fromString(code);
  return type && measurementGroups[type];
};

const dataTypeGroupMap: ByCode<readonly DataTypeCode[]> = Object.fromEntries(
  groups.map(([code, { dataTypes }]) => [code, dataTypes]),
);

/** From a measurement's first data type to its group. */
const inverseDataTypeGroupMap: ByCode<string> = {
  ...Object.fromEntries(groups.map(([code, { dataTypes }]) => [dataTypes[0], code])),
  // A night that is recorded in stages carries the group's own code.
  SLP: 'SLP',
};

const healthDataTypeMap: Readonly<Record<HealthDataType, readonly DataTypeCode[]>> = {
  [HealthDataType.heartRate]: ['BHR'],
  [HealthDataType.bloodPressureSystolic]: ['SYS', 'DIAS'],
  [HealthDataType.bloodPressureDiastolic]: ['SYS', 'DIAS'],
  [HealthDataType.sleepAsleep]: ['LSLP'],
  [HealthDataType.sleepAwake]: ['ASLP'],
  [HealthDataType.steps]: ['BSC'],
  [HealthDataType.weight]: ['BWV'],
  [HealthDataType.bodyTemperature]: ['BTV'],
  [HealthDataType.bloodGlucose]: ['BGV'],
  [HealthDataType.bloodOxygen]: ['BSO'],
  [HealthDataType.bodyFatPercentage]: ['BFR'],
  [HealthDataType.activeEnergyBurned]: ['CALV'],
};

/** Steps and sleep are read on their own. */
const supportedTypes: readonly HealthDataType[] = [
  HealthDataType.activeEnergyBurned,
  HealthDataType.bloodGlucose,
  HealthDataType.bloodOxygen,
  HealthDataType.bloodPressureDiastolic,
  HealthDataType.bloodPressureSystolic,
  HealthDataType.bodyFatPercentage,
  HealthDataType.bodyTemperature,
  HealthDataType.heartRate,
  HealthDataType.weight,
];

const samsungHealth: Readonly<Record<DataType, readonly DataTypeCode[]>> = {
  [DataType.bloodGlucose]: ['BGV'],
  [DataType.oxygenSaturation]: ['BSO'],
  [DataType.bloodPressure]: ['SYS', 'DIAS'],
  [DataType.sleepSession]: ['LSLP', 'DSLP', 'ASLP'],
  [DataType.sleepStage]: ['ASLP'],
  [DataType.weight]: ['BWV'],
  [DataType.bodyFat]: ['BFR'],
  [DataType.basalMetabolicRate]: ['ASLP'],
};

/** The vocabulary of measurements. */
export const MeasurementConstants = {
  dataTypeGroupMap,
  inverseDataTypeGroupMap,
  healthDataTypeMap,
  supportedTypes,
  samsungHealth,

  /** By a measurement's state: good, alert, critical. */
  colorFromState: [AppColors.goodGreen60, AppColors.alertYellow60, AppColors.errorRed60],
  colorFromStateWithoutTranparency: [AppColors.goodGreen, AppColors.alertYellow, AppColors.errorRed],

  /** Names the text "manualMeasurementDialog.…" of a group; empty for an unknown one. */
  getGridItemLabels: (groupCode: string): MeasurementLabel | '' => groupOf(groupCode)?.label ?? '',

  getIconFileName: (groupCode: string): ImageAsset =>
    groupOf(groupCode)?.icon ?? 'assets/images/measures2.svg',
} as const;
