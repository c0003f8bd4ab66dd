export enum DeviceMessageType {
  /** How much of the device's data has been read, from 0 to 100. */
  progress = 'progress',
  /** 1 while the person has to confirm the pairing on a fitness band, then 0. */
  miBandAuth = 'miBandAuth',
}

export interface DeviceMessageModel {
  readonly type: DeviceMessageType;
  readonly value: number;
}
