import { ChangeNotifier } from '@/core/domain/change_notifier';
import { type PersonInView, sessionManager } from '@/core/session/session_manager';
import type { GeofenceModel } from '@/models/geofence.model';
import type { DeletionResult, GeolocationRepository } from '@/repositories/geolocation.repository';
import * as Utils from '@/utils/utils';

const againMs = 10_000;

/** Deleted in order to be changed, and to be stored again as it was. */
interface LostArea {
  isWanted: boolean;
  /** Answers the area once the server has it again, and null when it could not be stored. */
  attempt: Promise<GeofenceModel | null>;
}

/** What came of a change. Another carer may have changed or deleted the area since it was opened. */
export type ChangeResult = 'stored' | 'failed' | 'changedElsewhere';

/** The areas of one patient at the server, where an answer can get lost on its way. */
export class PatientAreas extends ChangeNotifier {
  /** Null as long as they have not been read. */
  list: readonly GeofenceModel[] | null = null;
  /** Whether the server has nothing else. After an answer that was lost, only the next reading tells. */
  isCurrent = false;
  /** By the number that an area had before it was deleted. */
  private readonly lost = new Map<number | null, LostArea>();
  /** By number: it surprises nobody here when these are gone. */
  private readonly triedToDelete = new Set<number | null>();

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

  async delete(area: GeofenceModel): Promise<boolean> {
    // Somebody else may have been faster, or only the answer is missing.
    return (await this.remove(area)) === 'deleted' || this.isGone(area);
  }

  private async remove({ idGeofence }: GeofenceModel): Promise<DeletionResult> {
    const { idEntity } = this.patient;
    if (!idGeofence || !idEntity) return 'unknown';
    const result = await this.repository.deleteGeoFences(idGeofence, idEntity);
    if (result !== 'deleted') this.triedToDelete.add(idGeofence);
    else if (this.list) this.show(this.list.filter((each) => each.idGeofence !== idGeofence));
    return result;
  }

  private async isGone({ idGeofence }: GeofenceModel): Promise<boolean> {
    if (!(await this.read())) return false;
    const isThere = this.list!.some((each) => each.idGeofence === idGeofence);
    if (isThere) this.triedToDelete.delete(idGeofence);
    return !isThere;
  }

  /**
   * The server can't change an area, so it is deleted and stored anew. When that fails, it is stored again as it was:
   * later too, and after the carer has turned to something else. What another carer has changed or deleted is left so:
   * only the next attempt stores this change, as an area of its own.
   */
  async replace(former: GeofenceModel, changed: GeofenceModel): Promise<ChangeResult> {
    const lost = this.lost.get(former.idGeofence);
    if (lost) lost.isWanted = false;
    const present = lost ? await lost.attempt : former;
    if (present) {
      const wasTried = this.triedToDelete.has(present.idGeofence);
      const result = await this.remove(present);
      if (result === 'absent' && !wasTried) return 'changedElsewhere';
      if (result === 'unknown' && !(await this.isGone(present))) {
        void Utils.logError('Error deleting geofence');
        return 'failed';
      }
    }
    this.lost.delete(former.idGeofence);
    const isStored = (await this.store(changed)) !== null;
    if (!isStored) {
      void Utils.logError('Error adding geofence service');
      await this.restore(former, changed);
    }
    return isStored ? 'stored' : 'failed';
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

  /** Comes back after the first attempt. */
  private async restore(former: GeofenceModel, changed: GeofenceModel) {
    const attempt = async () => {
      // The change may have arrived without an answer.
      if (!this.isCurrent && !(await this.read())) return null;
      return this.find(changed) ?? this.store(former);
    };
    const lost: LostArea = { isWanted: true, attempt: attempt() };
    this.lost.set(former.idGeofence, lost);
    if (await lost.attempt) return;
    const stop = sessionManager.onLogOut(() => {
      lost.isWanted = false;
    });
    const goOn = async () => {
      for (;;) {
        await Utils.pause(againMs);
        if (!lost.isWanted) return;
        lost.attempt = attempt();
        if (await lost.attempt) return;
      }
    };
    goOn().finally(stop).catch(Utils.logFailure);
  }
}
