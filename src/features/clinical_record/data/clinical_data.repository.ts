import { isSameDay, parseISO } from 'date-fns';
import { register } from '@/core/injection/get_it';
import { listOf, nested } from '@/models/record';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';
import * as Utils from '@/utils/utils';
import { DiseaseModel, DiseaseSearchResult } from './disease.model';

export interface NewDisease {
  /** Its code in the catalogue. */
  disease: string;
  startDate: Date;
  chronic: boolean;
  /** The patient's. */
  username: string;
}

const diseases = listOf(nested(() => DiseaseModel));
const entries = listOf(nested(() => DiseaseSearchResult));

/** Patients' diseases, and the catalogue of all diseases. What fails is logged and answered with null. */
export class ClinicalDataRepository extends BaseRepository {
  getDiseases(username: string) {
    const work = async () => {
      const path = '/rest/WsDataManager/Diseases';
      const response = await dioClient.get(path, { queryParameters: { username } });
      return diseases.read(response.dataOrFail('Error getting diseases'));
    };
    return this.attempt('getDiseases', work, null);
  }

  /** What lies below an entry; below no code lie the chapters. */
  getDiseaseChapter(code: string) {
    const work = async () => {
      const path = '/rest/WsDataManager/Disease/Chapter';
      const response = await dioClient.get(path, { queryParameters: { code } });
      return entries.read(response.dataOrFail('Error getting disease chapter'));
    };
    return this.attempt('getDiseaseChapter', work, null);
  }

  /** The first ten found. */
  searchDisease(query: string) {
    const work = async () => {
      const queryParameters = { query, itemsPerPage: 10, pageNumber: 1 };
      const response = await dioClient.get('/rest/WsDataManager/Disease/Search', { queryParameters });
      return entries.read(response.dataOrFail('Error searching diseases'));
    };
    return this.attempt('searchDisease', work, null);
  }

  /** Whether the server has it now: also when only the answer was lost, or it would be added once more. */
  async addDisease({ username, disease, startDate, chronic }: NewDisease) {
    const isAdded = await this.succeeds('addDisease', async () => {
      const body = { username, disease, startDate: Utils.formatDate(startDate), chronic };
      const response = await dioClient.post('/rest/WsDataManager/Diseases', { body });
      response.dataOrFail('Error adding disease');
    });
    if (isAdded) return true;
    const isIt = (held: DiseaseModel) =>
      held.classificationCode === disease &&
      held.chronic === chronic &&
      isSameDay(parseISO(held.startDate ?? ''), startDate);
    return (await this.getDiseases(username))?.some(isIt) ?? false;
  }
}

register(ClinicalDataRepository, () => new ClinicalDataRepository());
