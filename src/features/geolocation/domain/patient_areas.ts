import { ChangeNotifier } from '@/core/domain/change_notifier';
import type { PersonInView } from '@/core/session/session_manager';
import type { GeofenceModel } from '@/models/geofence.model';
import type { GeolocationRepository } from '@/repositories/geolocation.repository';
import * as Utils from '@/utils/utils';

/** What came of a change. Another carer may have changed or deleted the area since it was opened. */
export type ChangeResult = 'stored' | 'failed' | 'changedElsewhere';

/** The areas of one patient at the server, where an answer can get lost on its way. */
export class PatientAreas extends ChangeNotifier {
  /** Null as long as they have not been read. */
  list: readonly GeofenceModel[] | null = null;
  /** Whether the server has nothing else. After an answer that was lost, only the next reading tells. */
  isCurrent = false;
  /**
   * What each area was last to become, by its number: null when it turned out to be gone. After a failure, the next attempt
   * goes on from there.
   */
  private readonly changes = new Map<number | null, GeofenceModel | null>();

  constructor(
    private readonly repository: GeolocationRepository,
    private readonly patient: PersonInView,
  ) {
    super();
  }

  /** Answers whether they could be read; what was read before stays when not. */
  async read(): Promise<boolean> {
    const { username } = this.patient;
    const before = this.list;
    const found = username ? await this.repository.getGeoFences(username) : null;
    this.isCurrent = found !== null;
    // What has been stored or deleted meanwhile is newer than this answer.
    if (found && this.list === before) this.show(found);
    return this.isCurrent;
  }

  /** Answers the area as the server has it, and null when it could not be stored. */
  async store(area: GeofenceModel): Promise<GeofenceModel | null> {
    // An earlier attempt may have succeeded: nothing is stored twice.
    if (!this.isCurrent && !(await this.read())) return null;
    const present = this.find(area);
    if (present) return present;
    const { idEntity } = this.patient;
    const stored = idEntity ? await this.repository.sendGeoFences(area, idEntity) : null;
    if (!stored) return (await this.read()) ? this.find(area) : null;
    if (this.list) this.show([...this.list, stored]);
    return stored;
  }

  async delete({ idGeofence }: GeofenceModel): Promise<boolean> {
    const { idEntity } = this.patient;
    if (!idGeofence || !idEntity) return false;
    if (await this.repository.deleteGeoFences(idGeofence, idEntity)) {
      if (this.list) this.show(this.list.filter((each) => each.idGeofence !== idGeofence));
      return true;
    }
    // Somebody else may have been faster, or only the answer is missing.
    return (await this.read()) && !this.isListed(idGeofence);
  }

  /**
   * The server can't change an area, so the changed one is stored, and then the former is deleted: whatever fails, and
   * whenever the application is closed, the patient is never without both. What another carer has changed or deleted is
   * left so: only the next attempt stores this change, as an area of its own.
   */
  async replace(former: GeofenceModel, changed: GeofenceModel): Promise<ChangeResult> {
    const { idGeofence } = former;
    if (!(await this.read())) return 'failed';
    const earlier = this.changes.get(idGeofence);
    if (earlier === undefined && !this.isListed(idGeofence)) {
      this.changes.set(idGeofence, null);
      return 'changedElsewhere';
    }
    const stored = await this.store(changed.copyWith({ idGeofence: null }));
    if (!stored) {
      void Utils.logError('Error adding geofence service');
      return 'failed';
    }
    this.changes.set(idGeofence, stored);
    for (const outdated of [former, earlier]) {
      if (!outdated || outdated.idGeofence === stored.idGeofence) continue;
      if (!this.isListed(outdated.idGeofence) || (await this.delete(outdated))) continue;
      void Utils.logError('Error deleting geofence');
      return 'failed';
    }
    return 'stored';
  }

  private isListed(idGeofence: number | null) {
    return this.list?.some((each) => each.idGeofence === idGeofence) ?? false;
  }

  /** The same name and shape, whatever its number. */
  private find(area: GeofenceModel): GeofenceModel | null {
    const isIt = (each: GeofenceModel) => each.equals(area.copyWith({ idGeofence: each.idGeofence }));
    return this.list?.find(isIt) ?? null;
  }

  private show(list: readonly GeofenceModel[]) {
    this.list = list;
    this.notifyListeners();
  }
}
