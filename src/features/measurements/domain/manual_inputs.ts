import type { TextKey } from '@/core/localization/text_key';
import { sessionManager } from '@/core/session/session_manager';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import type { MeasurementModel } from '@/models/measurement.model';
import type { ManualEntry } from './manual_entry';
import { StepMeasurementUnit } from './step_measurement_unit';

/** How long a number may be that is typed. */
export interface NumberFormat {
  digits: number;
  decimals: number;
}

interface Field {
  /** Says what stands beside the field. */
  unit: TextKey;
  /** What the field holds at first when the patient has never measured this. */
  usual: string;
  format?: NumberFormat;
}

const ordinary: NumberFormat = { digits: 3, decimals: 1 };
const stepCount: NumberFormat = { digits: 5, decimals: 0 };

/** What is asked for each kind of measurement that can be typed. Sleep is asked by two times instead. */
export const manualFields: Readonly<Partial<Record<ManualDeviceTypeEnum, readonly Field[]>>> = {
  HBR: [{ unit: 'manualMeasurementDialog.bpm', usual: '60' }],
  BLP: [
    { unit: 'manualMeasurementDialog.sys', usual: '120' },
    { unit: 'manualMeasurementDialog.dia', usual: '70' },
  ],
  SC: [{ unit: 'manualMeasurementDialog.stepsUnit', usual: '10' }],
  WGT: [{ unit: 'manualMeasurementDialog.kg', usual: '70' }],
  TMP: [{ unit: 'manualMeasurementDialog.degrees', usual: '36.5' }],
  GLC: [{ unit: 'manualMeasurementDialog.mgdL', usual: '100' }],
  // With a weak heart it reaches many thousands.
  PBNP: [{ unit: 'manualMeasurementDialog.pgmL', usual: '20', format: { digits: 5, decimals: 1 } }],
  RR: [{ unit: 'manualMeasurementDialog.ipm', usual: '15' }],
  SPO: [{ unit: 'manualMeasurementDialog.percent', usual: '98' }],
  FR: [{ unit: 'manualMeasurementDialog.percent', usual: '20' }],
  MR: [{ unit: 'manualMeasurementDialog.percent', usual: '25' }],
  WR: [{ unit: 'manualMeasurementDialog.percent', usual: '60' }],
  HEM: [{ unit: 'manualMeasurementDialog.percent', usual: '10' }],
  KET: [{ unit: 'manualMeasurementDialog.mmol/L', usual: '10' }],
  INS: [{ unit: 'manualMeasurementDialog.units', usual: '10' }],
};

const oneMinuteMs = 60_000;
/** Whoever has just measured may round the time up to the next step of the wheel. */
const roundedUpMs = 5 * oneMinuteMs;

const typeOf = ({ selectedDevice }: ManualEntry) =>
  selectedDevice && ManualDeviceTypeEnum.fromString(selectedDevice.modelName);

/** Those of the kind that is being typed. */
export function fieldsOf(entry: ManualEntry): readonly Field[] {
  const type = typeOf(entry);
  return (type && manualFields[type]) ?? [];
}

export function formatOf(entry: ManualEntry, position: number): NumberFormat {
  const isStepCount = typeOf(entry) === ManualDeviceTypeEnum.sc;
  if (isStepCount && entry.stepsMeasurementUnit === StepMeasurementUnit.steps) return stepCount;
  return fieldsOf(entry)[position]?.format ?? ordinary;
}

/** Whether a text is such a number, or the beginning of one. */
export function isTypable(text: string, { digits, decimals }: NumberFormat) {
  const fraction = decimals > 0 ? `|\\d{1,${digits}}[.,]\\d{0,${decimals}}` : '';
  return new RegExp(`^(\\d{0,${digits}}${fraction})$`).test(text);
}

export const oneMore = (text: string) => String(Math.round(Number(text) + 1));

export const oneLess = (text: string) => (Number(text) > 1 ? String(Math.round(Number(text) - 1)) : text);

const isNumber = (text: string | null) => text !== null && /^\d+(\.\d+)?$/.test(text);

/** Begins to type the chosen kind, with the patient's last measurement of it in the fields. */
export function startEntry(entry: ManualEntry, last: MeasurementModel | null) {
  const type = typeOf(entry);
  entry.clearManualValues();
  // The last count was one of steps, whatever the person had chosen before.
  entry.setStepsMeasurementUnit(StepMeasurementUnit.steps);
  for (const [position, { usual }] of fieldsOf(entry).entries()) {
    const value = last?.values[position] ?? '';
    const shown = type === ManualDeviceTypeEnum.sc ? value.replace(/\.0$/, '') : value;
    entry.setManualMeasurementValue(isNumber(shown) ? shown : usual, position);
  }
  entry.setManualMeasurementDate(type === ManualDeviceTypeEnum.slp ? entry.sleepEndTime : new Date());
}

/** Whether a photograph of the device's display can take the place of typing: where numbers are asked for. */
export const canBePhotographed = (entry: ManualEntry) =>
  sessionManager.featurePreferences.ocrCapturePreferenceSync && fieldsOf(entry).length > 0;

/** What is dated ahead would pass for the latest measurement until then. */
export const isInFuture = ({ manualMeasurementDate }: ManualEntry) =>
  manualMeasurementDate.getTime() > Date.now() + roundedUpMs;

/** Whether everything is typed that makes a measurement. */
export function isComplete(entry: ManualEntry) {
  if (isInFuture(entry)) return false;
  if (typeOf(entry) === ManualDeviceTypeEnum.slp) return entry.sleepTimeDuration >= oneMinuteMs;
  const fields = fieldsOf(entry);
  return fields.length > 0 && fields.every((_, position) => isNumber(entry.manualValues[position]));
}
