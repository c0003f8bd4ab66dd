import { enumeration, type MemberOf } from '@/models/enumeration';

/** The medical devices and fitness bands that can be read, each with the server's code of its model. */
export const BluetoothDeviceTypeEnum = enumeration({
  miBand3: 'MiBand3',
  miBand6: 'MiBand6',
  miBand7: 'MiBand7',
  miBand8: 'MiBand8',
  foraP80: 'FORA_P80',
  foraP30: 'FORA_P30',
  foraPO200: 'FORA_PO200',
  foraDM30: 'FORA_DM30',
  foraIR21: 'FORA_IR21',
  foraIR20: 'FORA_IR20',
  foraW310v4: 'FORA_W310v4',
  foraW550: 'FORA_W550',
  foraGD82: 'FORA_GD82',
  gimaPC80B: 'GIMA_PC80B_BLE',
  nonin3230: 'NONIN_3230',
  berrymedBM1000C: 'BERRYMED_BM1000C',
  berrymedPM6100: 'BERRYMED_PM6100',
  xiaomiMIBCS2: 'XIAOMI_MIBCS2',
  alphamedUFR102: 'ALPHAMED_UFR102',
  alphagomedU807: 'ALPHAGOMED_U807',
  biolandG427B: 'BIOLAND_G427B',
  aoj20a: 'AOJ_20A',
  jpdFR409: 'JPD_FR409',
  lepuPC60FW: 'LEPU_PC60FW',
});
export type BluetoothDeviceTypeEnum = MemberOf<typeof BluetoothDeviceTypeEnum>;

const { gimaPC80B, miBand3, miBand6, miBand7, miBand8 } = BluetoothDeviceTypeEnum;

/** On somebody's wrist all day, and noting all the time. */
export const isFitnessBand = (modelName: string) =>
  [miBand3, miBand6, miBand7, miBand8].some((band) => band === modelName);

/** Somebody has to look at what it records: without a screen for that it would be lost. */
export const needsScreen = (modelName: string) => modelName === gimaPC80B;
