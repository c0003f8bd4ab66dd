import { type PersonInView, sessionManager } from '@/core/session/session_manager';
import type { GeofenceModel } from '@/models/geofence.model';
import type { GeolocationRepository } from '@/repositories/geolocation.repository';
import * as Utils from '@/utils/utils';

const againMs = 10_000;

/** Deleted in order to be changed, and to be stored again as it was. */
interface LostArea {
  isWanted: boolean;
  /** Answers the area once the server has it again, and null when it could not be stored. */
  attempt: Promise<GeofenceModel | null>;
}

/** The areas of one patient at the server, where an answer can get lost on its way. */
export class PatientAreas {
  /** Null as long as they have not been read. */
  list: readonly GeofenceModel[] | null = null;
  /** Something may have been stored without an answer: the list tells, before anything is sent a second time. */
  private isUnclear = false;
  /** By the number that an area had before it was deleted. */
  private readonly lost = new Map<number | null, LostArea>();

  constructor(
    private readonly repository: GeolocationRepository,
    private readonly patient: PersonInView,
  ) {}

  /** Answers whether they could be read; what was read before stays when not. */
  async read(): Promise<boolean> {
    const { username } = this.patient;
    const found = username ? await this.repository.getGeoFences(username) : null;
    if (found) this.list = found;
    return found !== null;
  }

  /** Answers the area as the server has it, and null when it could not be stored. */
  async store(area: GeofenceModel): Promise<GeofenceModel | null> {
    const isIt = (each: GeofenceModel) => each.equals(area.copyWith({ idGeofence: each.idGeofence }));
    if (!this.isUnclear) {
      const { idEntity } = this.patient;
      const stored = idEntity ? await this.repository.sendGeoFences(area, idEntity) : null;
      if (stored) this.list = this.list && [...this.list, stored];
      if (stored) return stored;
    }
    const wasUnclear = this.isUnclear;
    this.isUnclear = !(await this.read());
    if (this.isUnclear) return null;
    const found = this.list!.find(isIt);
    return found ?? (wasUnclear ? this.store(area) : null);
  }

  async delete({ idGeofence }: GeofenceModel): Promise<boolean> {
    const { idEntity } = this.patient;
    if (!idGeofence || !idEntity) return false;
    const others = () => this.list?.filter((each) => each.idGeofence !== idGeofence) ?? null;
    const isDeleted =
      (await this.repository.deleteGeoFences(idGeofence, idEntity)) ||
      // Somebody else may have been faster, or only the answer is missing.
      ((await this.read()) && others()!.length === this.list!.length);
    if (isDeleted) this.list = others();
    return isDeleted;
  }

  /**
   * The server can't change an area, so it is deleted and stored anew. When that fails, it is stored again as it was:
   * later too, and after the carer has turned to something else.
   */
  async replace(former: GeofenceModel, changed: GeofenceModel): Promise<boolean> {
    const lost = this.lost.get(former.idGeofence);
    if (lost) lost.isWanted = false;
    const present = lost ? await lost.attempt : former;
    if (present && !(await this.delete(present))) {
      void Utils.logError('Error deleting geofence');
      return false;
    }
    this.lost.delete(former.idGeofence);
    const isStored = (await this.store(changed)) !== null;
    if (!isStored) {
      void Utils.logError('Error adding geofence service');
      await this.restore(former);
    }
    return isStored;
  }

  /** Comes back after the first attempt. */
  private async restore(area: GeofenceModel) {
    const lost: LostArea = { isWanted: true, attempt: this.store(area) };
    this.lost.set(area.idGeofence, lost);
    if (await lost.attempt) return;
    const stop = sessionManager.onLogOut(() => {
      lost.isWanted = false;
    });
    const again = async () => {
      await Utils.pause(againMs);
      while (lost.isWanted) {
        lost.attempt = this.store(area);
        if (await lost.attempt) return;
        await Utils.pause(againMs);
      }
    };
    again().finally(stop).catch(Utils.logFailure);
  }
}
