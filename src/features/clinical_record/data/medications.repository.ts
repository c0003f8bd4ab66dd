import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { MedicationsDataSource, type MedicationsQuery } from './medications.data_source';

export class MedicationsRepository extends BaseRepository {
  constructor(private readonly dataSource: MedicationsDataSource) {
    super();
  }

  /** Null when they could not be read. */
  getMedications(query: MedicationsQuery) {
    return this.attempt('getMedications', () => this.dataSource.getMedications(query), null);
  }
}

register(MedicationsRepository, () => new MedicationsRepository(getIt(MedicationsDataSource)));
