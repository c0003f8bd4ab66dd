import type { MeasurementDataModel } from '@/models/measurement_data.model';

export interface SendingPeople {
  /** The user name of the patient whose record receives the readings. */
  patient: string;
  /** The user name of the person who sends them. */
  sender: string;
}

const withBlank = (date: string) => date.replaceAll('T', ' ');

/** A reading in the server's form: it carries either the stages of a night or values. */
export function readingToSend(
  { mac, date, comment, manual, sleepDataList, data, dataType }: MeasurementDataModel,
  { patient, sender }: SendingPeople,
) {
  const common = {
    mac,
    username: patient,
    date: withBlank(date).replace(/\..*/, ''),
    formalUsername: sender,
    comment: comment ?? '',
    manual,
  };
  if (sleepDataList?.length) {
    const stages = sleepDataList.map(({ startTime, endTime, stage }) => ({
      startTime: withBlank(startTime),
      endTime: withBlank(endTime),
      stage,
    }));
    return { ...common, sleepDataList: stages };
  }
  const dataList = data.map((value, index) => ({
    value: value.replaceAll(',', '.'),
    dataType: dataType[index],
  }));
  return { ...common, dataList };
}
