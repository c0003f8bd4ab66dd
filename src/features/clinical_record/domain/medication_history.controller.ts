import { PagedListController } from '@/core/domain/paged_list.controller';
import { getIt } from '@/core/injection/get_it';
import { usernameInView } from '@/features/measurements/domain/history/person_in_view';
import * as Utils from '@/utils/utils';
import type { MedicationModel } from '../data/medication.model';
import { MedicationsRepository, medicationsPerPage } from '../data/medications.repository';

/** What somebody takes and has taken. */
export class MedicationHistoryController extends PagedListController<MedicationModel> {
  protected readonly pageSize = medicationsPerPage;
  private readonly username = usernameInView();

  constructor() {
    super();
    this.load().catch(Utils.logFailure);
  }

  protected idOf = ({ medicationId }: MedicationModel) => medicationId;

  protected getPage(pageNumber: number) {
    const query = { username: this.username, isToShowHistory: true, pageNumber };
    return getIt(MedicationsRepository).getMedications(query);
  }
}
