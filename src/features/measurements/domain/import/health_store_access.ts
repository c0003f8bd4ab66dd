import { getIt } from '@/core/injection/get_it';
import { signedInKey } from '@/core/offline/signed_in_person';
import { healthStoreOwnersKey } from '@/core/session/clear_stores';
import { GoogleFitRepository } from '@/features/activities/data/google_fit.repository';
import { HealthConnectRepository } from '@/features/health_connect/data/health_connect.repository';
import { platform } from '@/platform/platform';
import type { HealthStore } from '../../data/add_measurement_helper';

export const storeNames: Record<HealthStore, string> = {
  googleFit: 'Google Fit',
  healthConnect: 'Health Connect',
};

/** The phone's own permission, which holds for everybody who uses it. */
interface PhonePermission {
  check(): Promise<boolean>;
  /** Asks the person unless they have agreed already. */
  request(): Promise<boolean>;
}

const phonePermissions: Record<HealthStore, PhonePermission> = {
  googleFit: {
    check: () => getIt(GoogleFitRepository).checkPermissions(),
    request: () => getIt(GoogleFitRepository).requestAuthorization(),
  },
  healthConnect: {
    check: () => getIt(HealthConnectRepository).checkGrantedPermissions(),
    request: () => getIt(HealthConnectRepository).requestHealthConnectPermissions(),
  },
};

const readOwners = (): Partial<Record<HealthStore, string>> =>
  JSON.parse(platform.preferences.get<string>(healthStoreOwnersKey) ?? '{}');

/**
 * The signed-in person's right to read one of the phone's health stores. The phone remembers, also after a logout, for whom it
 * was last given: to anybody else the store may tell that person's measurements, even if the phone lets it be read.
 */
export class HealthStoreAccess {
  // Whoever signs in next is somebody else, however late an answer comes.
  private readonly person = signedInKey();
  private readonly permission: PhonePermission;

  constructor(private readonly store: HealthStore) {
    this.permission = phonePermissions[store];
  }

  async isGiven(): Promise<boolean> {
    return (await this.findOwner()) === this.person && (await this.permission.check());
  }

  /** Whether the person has to be told so before `request`. */
  async mayHoldOthers(): Promise<boolean> {
    const owner = await this.findOwner();
    return owner !== this.person && (owner !== undefined || (await this.permission.check()));
  }

  /** Answers whether the store can be read now. */
  async request(): Promise<boolean> {
    if (!(await this.permission.request())) return false;
    await this.findOwner();
    const owners = { ...readOwners(), [this.store]: this.person };
    await platform.preferences.set(healthStoreOwnersKey, JSON.stringify(owners));
    return true;
  }

  private async findOwner() {
    // It may have been another window, or this person at the settings while the background service runs.
    await platform.preferences.reload();
    return readOwners()[this.store];
  }
}
