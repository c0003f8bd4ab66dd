import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { AllergiesDataSource, type NewAllergy } from './allergies.data_source';
import type { AllergyType } from './allergy.model';

/** Patients' allergies, and the catalogue of what people are allergic to. What fails is logged and answered with null. */
export class AllergiesRepository extends BaseRepository {
  constructor(private readonly dataSource: AllergiesDataSource) {
    super();
  }

  getAllergies(username: string) {
    return this.attempt('getAllergies', () => this.dataSource.getAllergies(username), null);
  }

  /** The first allergens found, or with 0 items a page all of them. */
  searchAllergy(query: string, type: AllergyType, itemsPerPage = 10) {
    const work = () => this.dataSource.searchAllergy(query, type, itemsPerPage);
    return this.attempt('searchAllergy', work, null);
  }

  getAllergyReactions() {
    return this.attempt('getAllergyReactions', () => this.dataSource.getAllergyReactions(), null);
  }

  addAllergy(allergy: NewAllergy) {
    return this.succeeds('addAllergy', () => this.dataSource.addAllergy(allergy));
  }
}

register(AllergiesRepository, () => new AllergiesRepository(getIt(AllergiesDataSource)));
