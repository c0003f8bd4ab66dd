import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { PatientsDataSource } from './patients.data_source';

/** A carer's patients. What fails is logged and answered with null. */
export class PatientsRepository extends BaseRepository {
  constructor(private readonly dataSource: PatientsDataSource) {
    super();
  }

  getPatients() {
    return this.attempt('getPatients', () => this.dataSource.getPatients(), null);
  }

  /** What waits for the carer at each of them. */
  getPatientsStatus() {
    return this.attempt('getPatientsStatus', () => this.dataSource.getPatientsStatus(), null);
  }
}

register(PatientsRepository, () => new PatientsRepository(getIt(PatientsDataSource)));
