import { PagedListController } from '@/core/domain/paged_list.controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';
import type { MedicationModel } from '../data/medication.model';
import { MedicationsRepository } from '../data/medications.repository';

/** What somebody takes and has taken. */
export class MedicationHistoryController extends PagedListController<MedicationModel> {
  private readonly username = sessionManager.personInView.username;

  constructor() {
    super();
    this.load().catch(Utils.logFailure);
  }

  protected idOf = ({ medicationId }: MedicationModel) => medicationId;

  protected async getPage(pageNumber: number) {
    const { username } = this;
    if (!username) return null;
    return getIt(MedicationsRepository).getMedications({ username, isToShowHistory: true, pageNumber });
  }
}
