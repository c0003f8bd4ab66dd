import { BaseController, ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';
import * as Utils from '@/utils/utils';

/** The devices that the person in view measures with. */
export class UserDevicesController extends BaseController {
  devices: readonly MeasurementDeviceModel[] = [];

  constructor() {
    super();
    this.getMeasurementDevices().catch(Utils.logFailure);
  }

  async getMeasurementDevices() {
    this.setState(ViewState.busy);
    const { username } = sessionManager.personInView;
    const found = username && (await getIt(MeasurementsRepository).getMeasurementDevices({ username }));
    // What is typed stands among the devices too.
    if (found) this.devices = found.filter(({ manual }) => !manual);
    this.setState(found ? ViewState.idle : ViewState.error);
  }
}
