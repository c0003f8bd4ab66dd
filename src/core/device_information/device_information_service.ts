import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';

type DeviceData = Record<string, unknown>;

async function readDeviceData(): Promise<DeviceData> {
  const facts = await platform.build.getDeviceInformation();
  // A phone that gives no identifier still gets one, for as long as the application runs.
  return { ...facts, androidId: facts.androidId ?? Math.floor(Math.random() * 2 ** 32) };
}

/** Describes the phone. What it is doesn't change, so it is asked once. */
export class DeviceInformationService {
  private deviceData: DeviceData | undefined;

  async getDeviceData(): Promise<DeviceData> {
    try {
      this.deviceData ??= await readDeviceData();
      return this.deviceData;
    } catch (error) {
      // A phone that doesn't say what it is can still sign in.
      Utils.logFailure(error);
      return { 'Error:': 'Failed to get platform version.' };
    }
  }
}

export const deviceInformationService = new DeviceInformationService();
