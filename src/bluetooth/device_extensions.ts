import { differenceInMinutes } from 'date-fns';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';
import type { PeripheralHandle } from '@/platform/bluetooth/bluetooth_central';
import { BerrymedPM6100Model } from './berrymed_pm6100.model';
import { BluetoothDeviceTypeEnum } from './bluetooth_device_type';
import { ForaDM30Model, ForaGD82Model } from './fora/fora_glucometers.model';
import {
  ForaIR20Model,
  ForaIR21Model,
  ForaP30Model,
  ForaP80Model,
  ForaPO200Model,
} from './fora/fora_monitors.model';
import { ForaW310v4Model, ForaW550Model } from './fora/fora_scales.model';
import type { GenericDeviceModel } from './generic_device.model';
import { GimaPC80BModel } from './gima/gima_pc80b.model';
import { MiBand3Model } from './mi_band/mi_band3.model';
import { MiBand6Model } from './mi_band/mi_band6.model';
import { MiBand7Model } from './mi_band/mi_band7.model';
import { MiBand8Model } from './mi_band/mi_band8/mi_band8.model';
import { modelImagePath } from './model_image';
import { BerrymedBM1000CModel, LepuPC60FWModel, Nonin3230Model } from './oximeters.model';
import {
  AlphagomedU807Model,
  AlphamedUFR102Model,
  AOJ20AModel,
  BiolandG427BModel,
  JpdFR409Model,
} from './single_frame_devices.model';
import { XiaomiMIBCS2Model } from './xiaomi_mibcs2.model';

type Driver = new (
  rssi: number,
  device: PeripheralHandle,
  userDevice: MeasurementDeviceModel,
) => GenericDeviceModel;

/** Devices of other models are left alone. */
const drivers: Record<BluetoothDeviceTypeEnum, Driver> = {
  [BluetoothDeviceTypeEnum.miBand3]: MiBand3Model,
  [BluetoothDeviceTypeEnum.miBand6]: MiBand6Model,
  [BluetoothDeviceTypeEnum.miBand7]: MiBand7Model,
  [BluetoothDeviceTypeEnum.miBand8]: MiBand8Model,
  [BluetoothDeviceTypeEnum.foraP80]: ForaP80Model,
  [BluetoothDeviceTypeEnum.foraP30]: ForaP30Model,
  [BluetoothDeviceTypeEnum.foraPO200]: ForaPO200Model,
  [BluetoothDeviceTypeEnum.foraIR20]: ForaIR20Model,
  [BluetoothDeviceTypeEnum.foraIR21]: ForaIR21Model,
  [BluetoothDeviceTypeEnum.foraDM30]: ForaDM30Model,
  [BluetoothDeviceTypeEnum.foraGD82]: ForaGD82Model,
  [BluetoothDeviceTypeEnum.foraW310v4]: ForaW310v4Model,
  [BluetoothDeviceTypeEnum.foraW550]: ForaW550Model,
  [BluetoothDeviceTypeEnum.nonin3230]: Nonin3230Model,
  [BluetoothDeviceTypeEnum.berrymedBM1000C]: BerrymedBM1000CModel,
  [BluetoothDeviceTypeEnum.berrymedPM6100]: BerrymedPM6100Model,
  [BluetoothDeviceTypeEnum.lepuPC60FW]: LepuPC60FWModel,
  [BluetoothDeviceTypeEnum.xiaomiMIBCS2]: XiaomiMIBCS2Model,
  [BluetoothDeviceTypeEnum.gimaPC80B]: GimaPC80BModel,
  [BluetoothDeviceTypeEnum.alphamedUFR102]: AlphamedUFR102Model,
  [BluetoothDeviceTypeEnum.alphagomedU807]: AlphagomedU807Model,
  [BluetoothDeviceTypeEnum.biolandG427B]: BiolandG427BModel,
  [BluetoothDeviceTypeEnum.aoj20a]: AOJ20AModel,
  [BluetoothDeviceTypeEnum.jpdFR409]: JpdFR409Model,
};

export const BluetoothDeviceExtension = {
  /** Whether what was found is the registered device. */
  shouldAddDevice: ({ remoteId }: PeripheralHandle, { mac }: MeasurementDeviceModel) =>
    remoteId.replaceAll(':', '') === mac,

  /** The driver of a registered device that was found, or null for another device or an unknown model. */
  toGenericDevice(
    device: PeripheralHandle,
    rssi: number,
    userDevice: MeasurementDeviceModel,
  ): GenericDeviceModel | null {
    if (!BluetoothDeviceExtension.shouldAddDevice(device, userDevice)) return null;
    const type = BluetoothDeviceTypeEnum.fromString(userDevice.modelName);
    return type ? new drivers[type](rssi, device, userDevice) : null;
  },
};

export const GenericDeviceExtension = {
  /** The address of the device's picture; empty without a device. */
  imageUrl(driver: GenericDeviceModel | null, languageCode: string): string {
    return driver ? modelImagePath(driver.userDevice, languageCode) : '';
  },

  /** Whether passive mode leaves the device alone, since it was read not long ago. */
  waitForConnection(
    { device, passiveModeCoolDown }: Pick<GenericDeviceModel, 'device' | 'passiveModeCoolDown'>,
    lastReadTimes: ReadonlyMap<string, Date>,
  ): boolean {
    const lastReadTime = lastReadTimes.get(device.remoteId);
    if (!lastReadTime) return false;
    const minutes = differenceInMinutes(new Date(), lastReadTime);
    // A clock that was set back makes them negative.
    return minutes >= 0 && minutes < passiveModeCoolDown;
  },
};
