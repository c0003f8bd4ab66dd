import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';

type DeviceData = Record<string, unknown>;

/** Describes the phone. What it is doesn't change, so it is asked once. */
class DeviceInformationService {
  private deviceData: DeviceData | undefined;

  async getDeviceData(): Promise<DeviceData> {
    try {
      this.deviceData ??= await platform.build.getDeviceInformation();
      return this.deviceData;
    } catch (error) {
      // A phone that doesn't say what it is can still sign in.
      Utils.logFailure(error);
      return { 'Error:': 'Failed to get platform version.' };
    }
  }
}

export const deviceInformationService = new DeviceInformationService();
