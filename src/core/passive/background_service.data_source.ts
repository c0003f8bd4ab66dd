import { ConfigHolder } from '@/core/configuration/config_holder';
import { register } from '@/core/injection/get_it';
import type { ServiceConfiguration } from '@/platform/background_service/background_service';
import type { Permission } from '@/platform/permissions/permissions';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';
import { pause } from '@/utils/waiting';

const stoppingMs = 2000;

/** What the log calls the permissions. One covers looking for devices and connecting to them. */
const statuses: Record<string, Permission> = {
  locationAlwaysStatus: 'locationAlways',
  ignoreBatteryOptimizationsStatus: 'ignoreBatteryOptimizations',
  connectStatus: 'bluetooth',
  scanStatus: 'bluetooth',
  locationWhenInUseStatus: 'location',
};

/** The phone's runner of the background service, and what that needs to be allowed. */
export class BackgroundServiceDataSource {
  isRunning() {
    return platform.backgroundService.isRunning();
  }

  private get permissions(): readonly Permission[] {
    return ConfigHolder.areDevicesFoundByLocation
      ? ['bluetooth', 'location', 'locationAlways', 'ignoreBatteryOptimizations']
      : ['bluetooth', 'ignoreBatteryOptimizations'];
  }

  async checkBackGroundPermissions(): Promise<boolean> {
    const missing: Permission[] = [];
    for (const permission of this.permissions) {
      if ((await platform.permissions.check(permission)) !== 'granted') missing.push(permission);
    }
    if (missing.length === 0) return true;
    const found = Object.entries(statuses).map(
      ([status, permission]) => `${status}.isGranted:${!missing.includes(permission)}`,
    );
    void Utils.log(`CheckBackGroundPermissions NOT OK: ${found.join(' ')}`);
    return false;
  }

  /** Asks the person for one after the other. */
  async requestBackGroundPermissions(): Promise<boolean> {
    let areGranted = true;
    for (const permission of this.permissions) {
      if ((await platform.permissions.request(permission)) !== 'granted') areGranted = false;
    }
    return areGranted;
  }

  configure(configuration: ServiceConfiguration) {
    return platform.backgroundService.configure(configuration);
  }

  /** In place of the one that may be running. */
  async start(): Promise<boolean> {
    const { backgroundService } = platform;
    if (await backgroundService.isRunning()) {
      void Utils.log(
        'Requested to start passive mode while it is still running... Stopping the old to start a new process',
      );
      backgroundService.requestStop();
      await pause(stoppingMs);
    }
    return backgroundService.start();
  }

  /** It ends at once, though not before this returns. */
  requestStop() {
    platform.backgroundService.requestStop();
  }
}

register(BackgroundServiceDataSource, () => new BackgroundServiceDataSource());
