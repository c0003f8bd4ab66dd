import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { isCollectionTime } from '@/core/passive/collection_hours';
import { sessionManager } from '@/core/session/session_manager';
import { BluetoothRepository } from '@/features/measurements/data/bluetooth.repository';
import { GeolocationRepository } from '@/repositories/geolocation.repository';
import * as Utils from '@/utils/utils';

import { NotificationTypeEnum, passiveModeNotices } from './notification_service_helper';

/** The phone doesn't tell when its location is switched. */
const lookEveryMs = 10_000;

/** What keeps readings from coming in or from leaving; the default when nothing does. */
async function findHindrance(): Promise<NotificationTypeEnum> {
  if (!connectivityManager.hasConnectivity) return NotificationTypeEnum.noConnection;
  const { isSupported, bluetoothStateStream } = getIt(BluetoothRepository);
  // A phone takes a moment to tell it.
  const isBluetoothOn = isSupported && ['on', 'unknown'].includes(bluetoothStateStream.value);
  if (!isBluetoothOn) return NotificationTypeEnum.bleNotAvailable;
  const isLocationOn = await getIt(GeolocationRepository).isLocationServiceEnabled();
  return isLocationOn ? NotificationTypeEnum.defaultMessage : NotificationTypeEnum.lctNotAvailable;
}

/** Tells when the network, Bluetooth or the phone's location goes, and when everything is back. */
export class ConnectivityPassiveModeHelper extends BaseController {
  private told = NotificationTypeEnum.defaultMessage;

  async start() {
    const look = () => void this.look().catch(Utils.logFailure);
    const timer = setInterval(look, lookEveryMs);
    this.endWithThis(() => clearInterval(timer));
    this.endWithThis(connectivityManager.connectivityChangedStream.listen(look));
    this.endWithThis(getIt(BluetoothRepository).bluetoothStateStream.listen(look));
    await this.look();
  }

  private async look() {
    const { defaultMessage } = NotificationTypeEnum;
    const { told } = this;
    // Nobody is woken for what is not needed before the morning, or told of it while they act as a carer.
    const isNeeded = isCollectionTime() && sessionManager.hasProfile(['USR']);
    if (!isNeeded && told === defaultMessage) return;
    const found = await findHindrance();
    if (found === told || (!isNeeded && found !== defaultMessage)) return;
    this.told = found;
    void Utils.log(`MeasurementPassive ${found}!`);
    // Meanwhile something else may have been told that is still true, such as a low battery.
    if (found === defaultMessage) await passiveModeNotices.takeBack(told);
    else await passiveModeNotices.showNotification(found);
  }
}
