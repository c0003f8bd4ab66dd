import { groups, typedGroups } from './groups';

/** A device as the platform sends it. */
export interface Device {
  idDevice: number;
  mac: string;
  serial: string;
  pin: string;
  bltName: string;
  modelName: string;
  modelDescription: string;
  deviceType: string;
  deviceInterface: string;
  validationRequired: boolean;
  deviceIdentifier: string;
  modelImage: string;
  manual: boolean;
  deviceCode: string | null;
  userList: string[];
  unitList: string[];
  dataTypeGroupList: unknown[];
}

const dataTypeGroup = (code: string) => ({
  dataTypeGroupName: groups[code]!.name,
  dataTypeGroupCode: code,
  dataTypeList: Object.entries(groups[code]!.types).map(([dataTypeCode, numDecimal]) => ({
    dataTypeCode,
    numDecimal,
  })),
});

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

/** Bluetooth devices of the people who measure with them, one of nobody, and the typed measurements. */
export function seededDevices(users: string[], everyone: string[]): Device[] {
  const bluetooth = (
    idDevice: number,
    mac: string,
    modelName: string,
    bltName: string,
    description: string,
    codes: string[],
    userList = users,
  ) => device(idDevice, codes, { mac, modelName, bltName, modelDescription: description, userList });
  return [
    bluetooth(1, '020000000080', 'FORA_P80', 'FORA P80', 'Blood pressure monitor P80', ['BLP', 'HBR']),
    bluetooth(2, '020000000030', 'FORA_P30', 'FORA P30', 'Blood pressure monitor P30', ['BLP', 'HBR']),
    bluetooth(3, '020000000200', 'FORA_PO200', 'FORA PO200', 'Pulse oximeter PO200', ['SPO', 'HBR']),
    bluetooth(4, '020000000020', 'FORA_IR20', 'FORA IR20', 'Ear thermometer IR20', ['TMP']),
    bluetooth(5, '020000000021', 'FORA_IR21', 'FORA IR21', 'Ear thermometer IR21', ['TMP']),
    bluetooth(6, '0200000000F0', 'FORA_P80', 'FORA P80', 'Blood pressure monitor P80', ['BLP', 'HBR'], []),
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
