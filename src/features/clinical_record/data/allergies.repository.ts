import { isSameDay, parseISO } from 'date-fns';
import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { AllergiesDataSource, type NewAllergy } from './allergies.data_source';
import type { AllergyModel, AllergyType } from './allergy.model';

const isSame = (held: AllergyModel, added: NewAllergy) =>
  held.allergenCode === added.code &&
  held.adverseReaction?.code === added.reaction &&
  held.reactionCategory?.code === added.reactionCategory &&
  held.reactionSeverity?.code === added.reactionSeverity &&
  isSameDay(parseISO(held.lastReactionDate ?? ''), added.lastReaction);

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

  /** Whether the server has it now: also when only the answer was lost, or it would be added once more. */
  async addAllergy(allergy: NewAllergy) {
    const isAdded = await this.succeeds('addAllergy', () => this.dataSource.addAllergy(allergy));
    if (isAdded) return true;
    const held = await this.getAllergies(allergy.username);
    return held?.some((each) => isSame(each, allergy)) ?? false;
  }
}

register(AllergiesRepository, () => new AllergiesRepository(getIt(AllergiesDataSource)));
