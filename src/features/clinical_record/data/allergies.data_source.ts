import { register } from '@/core/injection/get_it';
import { listOf, nested } from '@/models/record';
import { dioClient } from '@/network/dio_client';
import * as Utils from '@/utils/utils';
import { AllergyDataModel, AllergyModel, type AllergyType } from './allergy.model';
import { AllergySearchResultModel } from './coded_value.model';

export interface NewAllergy {
  /** Of the allergen; the others are codes too. */
  code: string;
  lastReaction: Date;
  reaction: string;
  reactionCategory: string;
  reactionSeverity: string;
  type: AllergyType;
  /** The patient's. */
  username: string;
}

const allergies = listOf(nested(() => AllergyModel));
const allergens = listOf(nested(() => AllergySearchResultModel));

/** The requests about allergies. Each throws when it fails. */
export class AllergiesDataSource {
  async getAllergies(username: string) {
    const response = await dioClient.get('/rest/WsDataManager/Allergies', { queryParameters: { username } });
    return allergies.read(response.dataOrFail('Error getting allergies'));
  }

  async searchAllergy(query: string, type: AllergyType, itemsPerPage: number) {
    const queryParameters = { query, type, itemsPerPage, pageNumber: 1 };
    const response = await dioClient.get('/rest/WsDataManager/Allergy/Search', { queryParameters });
    return allergens.read(response.dataOrFail('Error searching allergies'));
  }

  async getAllergyReactions() {
    const response = await dioClient.get('/rest/WsDataManager/Allergy/Reactions');
    return AllergyDataModel.fromJson(response.dataOrFail('Error getting allergy reactions'));
  }

  async addAllergy({ lastReaction, ...allergy }: NewAllergy) {
    const body = { ...allergy, lastReaction: Utils.formatDate(lastReaction) };
    const response = await dioClient.post('/rest/WsDataManager/Allergies', { body });
    response.dataOrFail('Error adding allergy');
  }
}

register(AllergiesDataSource, () => new AllergiesDataSource());
