import { enumeration, type MemberOf } from './enumeration';

/** The kinds of measurement, each with the code of its data-type group. */
export const ManualDeviceTypeEnum = enumeration({
  blp: 'BLP',
  glc: 'GLC',
  hbr: 'HBR',
  pbnp: 'PBNP',
  rr: 'RR',
  sc: 'SC',
  spo: 'SPO',
  tmp: 'TMP',
  wgt: 'WGT',
  slp: 'SLP',
  fr: 'FR',
  mr: 'MR',
  wr: 'WR',
  bmi: 'BMI',
  cal: 'CAL',
  emg: 'EMG',
  ecg: 'ECG',
  ins: 'INS',
  hem: 'HEM',
  ket: 'KET',
  chl: 'CHL',
  uac: 'UAC',
  htc: 'HTC',
  nut: 'NUT',
});
export type ManualDeviceTypeEnum = MemberOf<typeof ManualDeviceTypeEnum>;
