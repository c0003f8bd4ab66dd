import { isFitnessBand } from '@/bluetooth/bluetooth_device_type';
import { BaseController } from '@/core/domain/base_controller';
import { getIt, register } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { PassiveModeHelper } from '@/core/passive/passive_mode_helper';
import { sessionManager } from '@/core/session/session_manager';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { AddMeasurementHelper, isSentByService } from '../data/add_measurement_helper';
import { onTheirWay } from '../data/on_their_way';
import type { Readings } from './listed_readings';
import { MeasurementController } from './measurement.controller';

/**
 * What a patient has measured themselves and not sent: it waits on the phone, and nobody else knows of it. The background
 * service needs no reminder.
 */
export class UnsentReadingsController extends BaseController {
  private waiting: Readings = [];
  private isHomeCovered = false;

  constructor() {
    super();
    const look = () => void this.look().catch(Utils.logFailure);
    this.endWithThis(
      rootNavigator.addListener(() => {
        const wasCovered = this.isHomeCovered;
        this.isHomeCovered = rootNavigator.entries.length > 1;
        if (wasCovered && !this.isHomeCovered) look();
      }),
    );
    this.endWithThis(platform.lifecycle.state.listen((state) => state === 'resumed' && look()));
    this.endWithThis(platform.backgroundService.readingsSent.listen(look));
    this.endWithThis(sessionManager.profileSwitched.listen(look));
    this.endWithThis(sessionManager.sessionStateStream.listen(look));
    look();
  }

  /** What a band has noted is missed by nobody. */
  get count() {
    const { userDevices } = getIt(MeasurementController);
    const isMonitor = (address: string) =>
      userDevices.some(({ mac, modelName }) => mac === address && !isFitnessBand(modelName));
    return this.waiting.filter(({ manual, mac }) => manual || isMonitor(mac)).length;
  }

  async look() {
    const isOutdated = this.supersede();
    const patientId = Number(sessionManager.credentials.entity);
    if (!patientId || !sessionManager.isPatient) return this.show([]);
    const isServiceSending = await PassiveModeHelper.isMeasuring();
    const stored = await AddMeasurementHelper.getDataBaseMeasurements(patientId);
    if (isOutdated()) return;
    const isOnItsWay = onTheirWay.of(patientId);
    const isTheirs = (reading: Readings[number]) => !isServiceSending || !isSentByService(reading);
    this.show(stored.filter((reading) => reading.shouldSend && isTheirs(reading) && !isOnItsWay(reading)));
  }

  private show(waiting: Readings) {
    this.waiting = waiting;
    this.notifyListeners();
  }
}

register(UnsentReadingsController, () => new UnsentReadingsController());
