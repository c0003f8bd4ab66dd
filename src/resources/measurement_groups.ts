import type { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import type { ImageAsset } from './image_assets';

export interface MeasurementGroup {
  /** The codes of its values, in order. */
  readonly dataTypes: readonly string[];
  /** Names the text "manualMeasurementDialog.…" that it is called by. */
  readonly label: string;
  readonly icon: ImageAsset;
  /** Stands with the first value only, and for all of them: "120/80 mmHg". */
  readonly unit?: string;
  /** A unit that differs between languages: a text of "manualMeasurementDialog". */
  readonly unitKey?: 'mgdL' | 'ipm' | 'percent';
}

/** Everything that can be measured, by the code of its data-type group. */
export const measurementGroups = {
  HBR: { dataTypes: ['BHR'], label: 'heartRate', icon: 'assets/images/heart-rate.svg', unit: 'bpm' },
  BLP: {
    dataTypes: ['SYS', 'DIAS'],
    label: 'bloodPressure',
    icon: 'assets/images/blood-pressure.svg',
    unit: 'mmHg',
  },
  // Time asleep, in deep sleep and awake.
  SLP: { dataTypes: ['LSLP', 'DSLP', 'ASLP'], label: 'sleep', icon: 'assets/images/sleep.svg' },
  SC: { dataTypes: ['BSC'], label: 'steps', icon: 'assets/images/steps.svg' },
  WGT: { dataTypes: ['BWV'], label: 'weight', icon: 'assets/images/weight.svg', unit: 'kg' },
  TMP: { dataTypes: ['BTV'], label: 'temperature', icon: 'assets/images/temperature.svg', unit: 'ºC' },
  GLC: { dataTypes: ['BGV'], label: 'glucose', icon: 'assets/images/glucose.svg', unitKey: 'mgdL' },
  PBNP: { dataTypes: ['BPNP'], label: 'ntProBNP', icon: 'assets/images/nt-probnp.svg', unit: 'pg/mL' },
  RR: {
    dataTypes: ['BRR'],
    label: 'respiratoryRate',
    icon: 'assets/images/respiratory-rate.svg',
    unitKey: 'ipm',
  },
  SPO: { dataTypes: ['BSO'], label: 'spO2', icon: 'assets/images/spo2.svg', unitKey: 'percent' },
  FR: { dataTypes: ['BFR'], label: 'fatRatio', icon: 'assets/images/fat-ratio.svg', unitKey: 'percent' },
  MR: {
    dataTypes: ['BMR'],
    label: 'muscleRatio',
    icon: 'assets/images/muscle-ratio.svg',
    unitKey: 'percent',
  },
  WR: { dataTypes: ['BWR'], label: 'waterRatio', icon: 'assets/images/water-ratio.svg', unitKey: 'percent' },
  BMI: { dataTypes: ['BBMI'], label: 'bmi', icon: 'assets/images/bmi.svg', unit: 'kg/m2' },
  CAL: { dataTypes: ['CALV'], label: 'calories', icon: 'assets/images/calories.svg' },
  EMG: { dataTypes: ['BEM'], label: 'emg', icon: 'assets/images/ecg.svg' },
  ECG: { dataTypes: ['BEC'], label: 'ecg', icon: 'assets/images/ecg.svg' },
  INS: { dataTypes: ['INSV'], label: 'insulin', icon: 'assets/images/insulina.svg' },
  HEM: { dataTypes: ['HEMV'], label: 'hemoglobin', icon: 'assets/images/hemoglobina.svg' },
  KET: { dataTypes: ['KETV'], label: 'ketones', icon: 'assets/images/cetonas.svg' },
  CHL: { dataTypes: ['CHLV'], label: 'cholesterol', icon: 'assets/images/measures2.svg' },
  UAC: { dataTypes: ['UACV'], label: 'uricAcid', icon: 'assets/images/measures2.svg' },
  HTC: { dataTypes: ['HTCV'], label: 'hematocrit', icon: 'assets/images/measures2.svg' },
  // Calories, fat, carbohydrates and protein.
  NUT: {
    dataTypes: ['CALC', 'FAT', 'CARB', 'PROT'],
    label: 'nutrition',
    icon: 'assets/images/measures2.svg',
  },
} as const satisfies Record<ManualDeviceTypeEnum, MeasurementGroup>;

type Group = (typeof measurementGroups)[ManualDeviceTypeEnum];

export type DataTypeCode = Group['dataTypes'][number];
export type MeasurementLabel = Group['label'];
