/*
 * Builds the list of sample devices: Bluetooth devices, one entry for the health stores of phones,
 * and one entry for each kind of measurement that is typed in. Each starts from common defaults,
 * which its own differences then override. Names, units and data types come from groups, so a code
 * used here must exist there. The three lists of users passed in decide who gets which sort of
 * device.
 */
import { groups, typedGroups } from './groups';

/** A device as the platform sends it. */
export interface Device {
  idDevice: number;
  /**
   * Holds a hardware address only for Bluetooth devices. The health stores have 'API' here, and
   * typed measurements the typedAs of their group.
   */
  mac: string;
  serial: string;
  pin: string;
  bltName: string;
  modelName: string;
  modelDescription: string;
  deviceType: string;
  /**
   * 'BLE' unless overridden: 'API' for the health stores, 'MANUAL' for typed measurements.
   */
  deviceInterface: string;
  validationRequired: boolean;
  deviceIdentifier: string;
  modelImage: string;
  manual: boolean;
  /**
   * The key from bandKeys for the bands listed there, otherwise null.
   */
  deviceCode: string | null;
  /**
   * Who has the device; an empty list means that it belongs to nobody.
   */
  userList: string[];
  /**
   * A group without a unit adds nothing, so this can be shorter than dataTypeGroupList and must
   * not be matched with it by position.
   */
  unitList: string[];
  dataTypeGroupList: unknown[];
}

/**
 * Puts a group into the form that a device carries. The types of a group map each type code to its
 * number of decimals, and each pair becomes one entry of dataTypeList.
 */
const dataTypeGroup = (code: string) => ({
  dataTypeGroupName: groups[code]!.name,
  dataTypeGroupCode: code,
  dataTypeList: Object.entries(groups[code]!.types).map(([dataTypeCode, numDecimal]) => ({
    dataTypeCode,
    numDecimal,
  })),
});

/**
 * The first code gives the device type, so order matters: ['BLP', 'HBR'] is named after BLP, and
 * an empty list would throw. The differences are spread last and can replace any default, even the
 * lists derived from the codes.
 */
const device = (
  idDevice: number,
  codes: string[],
  differences: Partial<Device> & Pick<Device, 'mac' | 'modelName' | 'modelDescription' | 'userList'>,
): Device => ({
  idDevice,
  serial: `SN${idDevice}`,
  pin: '0000',
  bltName: '',
  deviceType: groups[codes[0]!]!.name,
  deviceInterface: 'BLE',
  validationRequired: false,
  deviceIdentifier: String(idDevice),
  modelImage: `/rest/WsImageManager/Device?idDevice=${idDevice}`,
  manual: false,
  deviceCode: null,
  unitList: codes.flatMap((code) => groups[code]!.unit ?? []),
  dataTypeGroupList: codes.map(dataTypeGroup),
  ...differences,
});

/** By the model: each of these bands has a key of its own, which whoever registers it learns from its maker. */
const bandKeys = {
  6: '0x606162636465666768696a6b6c6d6e6f',
  7: '0x707172737475767778797a7b7c7d7e7f',
  8: '0x808182838485868788898a8b8c8d8e8f',
};

/**
 * Bluetooth devices of the people who measure with them, one of nobody, the health stores of some phones, and the
 * typed measurements.
 */
export function seededDevices(users: string[], withHealthStores: string[], everyone: string[]): Device[] {
  // The users apply unless a list is passed. An empty list is not undefined, so device 6 really
  // ends up with nobody.
  const bluetooth = (
    idDevice: number,
    mac: string,
    modelName: string,
    bltName: string,
    description: string,
    codes: string[],
    userList = users,
  ) => device(idDevice, codes, { mac, modelName, bltName, modelDescription: description, userList });
  // Ids must stay distinct across all the sources: 1 to 22 are written out, 23 is the health
  // stores, the bands get 20 plus their model, hence 26 to 28, and typed measurements count from
  // 101. A model 3 among bandKeys would collide with 23. A group listed in typedGroups needs a
  // typedAs, which serves as both address and description.
  return [
    bluetooth(1, '020000000080', 'FORA_P80', 'FORA P80', 'Blood pressure monitor P80', ['BLP', 'HBR']),
    bluetooth(2, '020000000030', 'FORA_P30', 'FORA P30', 'Blood pressure monitor P30', ['BLP', 'HBR']),
    bluetooth(3, '020000000200', 'FORA_PO200', 'FORA PO200', 'Pulse oximeter PO200', ['SPO', 'HBR']),
    bluetooth(4, '020000000020', 'FORA_IR20', 'FORA IR20', 'Ear thermometer IR20', ['TMP']),
    bluetooth(5, '020000000021', 'FORA_IR21', 'FORA IR21', 'Ear thermometer IR21', ['TMP']),
    bluetooth(6, '0200000000F0', 'FORA_P80', 'FORA P80', 'Blood pressure monitor P80', ['BLP', 'HBR'], []),
    bluetooth(7, '020000000807', 'ALPHAGOMED_U807', 'U807', 'Blood pressure monitor U807', ['BLP', 'HBR']),
    bluetooth(8, '020000003230', 'NONIN_3230', 'Nonin3230', 'Pulse oximeter 3230', ['SPO', 'HBR']),
    bluetooth(9, '02000000100C', 'BERRYMED_BM1000C', 'BerryMed', 'Pulse oximeter BM1000C', ['SPO', 'HBR']),
    bluetooth(10, '0200000060F0', 'LEPU_PC60FW', 'PC-60F', 'Pulse oximeter PC-60FW', ['SPO', 'HBR']),
    bluetooth(11, '020000000D30', 'FORA_DM30', 'FORA DM30', 'Glucose meter DM30', ['GLC']),
    bluetooth(12, '020000000D82', 'FORA_GD82', 'FORA GD82', 'Glucose meter GD82', ['GLC']),
    bluetooth(13, '02000000427B', 'BIOLAND_G427B', 'Bioland-BGM', 'Glucose meter G-427B', ['GLC']),
    bluetooth(14, '020000000310', 'FORA_W310v4', 'FORA W310', 'Scale W310', ['WGT']),
    bluetooth(15, '020000000550', 'FORA_W550', 'FORA W550', 'Scale W550', ['WGT']),
    bluetooth(16, '02000000BC52', 'XIAOMI_MIBCS2', 'MIBCS', 'Body composition scale', ['WGT']),
    bluetooth(17, '020000000102', 'ALPHAMED_UFR102', 'UFR102', 'Forehead thermometer UFR102', ['TMP']),
    bluetooth(18, '02000000200A', 'AOJ_20A', 'AOJ-20A', 'Ear thermometer AOJ-20A', ['TMP']),
    bluetooth(19, '020000000409', 'JPD_FR409', 'JPD-FR409', 'Forehead thermometer FR409', ['TMP']),
    bluetooth(20, '020000006100', 'BERRYMED_PM6100', 'PM6100', 'Vital signs monitor PM6100', [
      'SPO',
      'HBR',
      'BLP',
      'TMP',
    ]),
    bluetooth(21, '02000000800B', 'GIMA_PC80B_BLE', 'PC80B-BLE', 'ECG recorder PC-80B', ['ECG']),
    bluetooth(22, '020000000BA3', 'MiBand3', 'Mi Band 3', 'Fitness band Mi Band 3', ['SC', 'HBR', 'SLP']),
    ...Object.entries(bandKeys).map(([model, deviceCode]) =>
      device(20 + Number(model), ['SC', 'HBR', 'SLP', 'SPO'], {
        mac: `020000000BA${model}`,
        modelName: `MiBand${model}`,
        bltName: `Mi Band ${model}`,
        modelDescription: `Fitness band Mi Band ${model}`,
        userList: users,
        deviceCode,
      }),
    ),
    // Stands for what other applications have written into the health stores of a phone.
    device(23, ['BLP', 'HBR', 'GLC', 'WGT', 'TMP', 'SPO', 'FR', 'SC', 'SLP', 'CAL'], {
      mac: 'API',
      modelName: 'API',
      modelDescription: 'Health stores of the phone',
      deviceInterface: 'API',
      userList: withHealthStores,
    }),
    ...typedGroups.map((code, index) =>
      device(101 + index, [code], {
        mac: groups[code]!.typedAs!,
        modelName: code,
        modelDescription: groups[code]!.typedAs!,
        deviceInterface: 'MANUAL',
        manual: true,
        userList: everyone,
      }),
    ),
  ];
}
