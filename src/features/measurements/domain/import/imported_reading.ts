import { MeasurementDataModel } from '@/models/measurement_data.model';
import type { SleepDataModel } from '@/models/sleep_data.model';
import type { DataTypeCode } from '@/resources/measurement_groups';
import * as Utils from '@/utils/utils';

/** The address under which the server registers the health stores of a phone. */
const healthStoreMac = 'API';

/** Whether this device is one, or this reading comes from there. */
export const isHealthStore = ({ mac }: { mac: string }) => mac === healthStoreMac;

/** A reading as it comes from a health store. */
export const importedReading = (
  date: Date,
  dataType: readonly (DataTypeCode | 'SLP')[],
  data: readonly string[],
  sleepDataList: readonly SleepDataModel[] | null = null,
) =>
  new MeasurementDataModel({
    date: Utils.toLocalIsoString(date),
    data,
    dataType,
    mac: healthStoreMac,
    sleepDataList,
  });
