/** A kind of measurement: its name and unit, and the types of its values with their decimals. */
export interface Group {
  name: string;
  unit: string | null;
  types: Record<string, number>;
  /** The label that stands for the device when someone types the values. */
  typedAs: string | null;
}

const group = (
  name: string,
  unit: string | null,
  types: Record<string, number>,
  typedAs: string | null = `Manual ${name}`,
): Group => ({ name, unit, types, typedAs });

export const groups: Readonly<Record<string, Group>> = {
  BLP: group('Blood pressure', 'mmHg', { SYS: 0, DIAS: 0 }, 'Manual Blood Pressure'),
  GLC: group('Glucose', 'mg/dL', { BGV: 0 }),
  HBR: group('Heart rate', 'bpm', { BHR: 0 }, 'Manual Heart Beat Rate'),
  WGT: group('Weight', 'kg', { BWV: 1 }),
  TMP: group('Temperature', 'ºC', { BTV: 1 }),
  SPO: group('Blood oxygen', '%', { BSO: 0 }, 'Manual SpO2'),
  SLP: group('Sleep', null, { LSLP: 1, DSLP: 1, ASLP: 1 }),
  SC: group('Steps', null, { BSC: 0 }, 'Manual Step Counter'),
  PBNP: group('NT-proBNP', 'pg/mL', { BPNP: 0 }),
  RR: group('Breathing rate', '1/min', { BRR: 0 }, 'Manual Respiratory Rate'),
  FR: group('Body fat', '%', { BFR: 1 }, 'Manual Fat Ratio'),
  MR: group('Muscle mass', '%', { BMR: 1 }, 'Manual Muscle Ratio'),
  WR: group('Body water', '%', { BWR: 1 }, 'Manual Water Ratio'),
  INS: group('Insulin', 'units', { INSV: 1 }),
  HEM: group('Haemoglobin', '%', { HEMV: 1 }, 'Manual Hemoglobin'),
  KET: group('Ketones', 'mmol/L', { KETV: 1 }),
  BMI: group('Body Mass Index', 'kg/m2', { BBMI: 1 }, null),
  CAL: group('Calories', 'kcal', { CALV: 0 }, null),
  EMG: group('Electromyogram', null, { BEM: 0 }, null),
  ECG: group('Electrocardiogram', null, { BEC: 0 }, 'Manual ECG'),
  CHL: group('Cholesterol', 'mg/dL', { CHLV: 0 }),
  UAC: group('Uric acid', 'mg/dL', { UACV: 1 }),
  HTC: group('Haematocrit', '%', { HTCV: 0 }, 'Manual Hematocrit'),
  NUT: group('Food', null, { CALC: 0, FAT: 1, CARB: 1, PROT: 1 }, 'Manual Nutrition'),
};

/** The types that have an input for typed values, in the order in which they are offered. */
export const typedGroups = [
  'BLP',
  'GLC',
  'HBR',
  'WGT',
  'TMP',
  'SPO',
  'SLP',
  'SC',
  'PBNP',
  'RR',
  'FR',
  'MR',
  'WR',
  'INS',
  'HEM',
  'KET',
];
