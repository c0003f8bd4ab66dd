import { isValid, parseISO } from 'date-fns';
import type { MeasurementModel } from '@/models/measurement.model';
import type { MeasurementDataModel } from '@/models/measurement_data.model';

/** One number that was measured, and when. */
export interface Reading {
  /** To the hundredth: what was converted from mmol/L has a dozen decimals. */
  value: number;
  date: Date;
}

/** Null without a number, or without its moment: nobody knows then whether it still holds. */
function reading(text: string | undefined, moment: string | null): Reading | null {
  const [value, date] = [Number(Number(text).toFixed(2)), parseISO(moment ?? '')];
  return text && Number.isFinite(value) && isValid(date) ? { value, date } : null;
}

export const heldReading = ({ values, fullDate }: MeasurementModel) => reading(values[0], fullDate);

export const waitingReading = ({ data, date }: MeasurementDataModel) => reading(data[0], date);
