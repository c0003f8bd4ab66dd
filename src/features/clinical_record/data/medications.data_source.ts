import { register } from '@/core/injection/get_it';
import { listOf, nested } from '@/models/record';
import { dioClient } from '@/network/dio_client';
import { MedicationModel } from './medication.model';

export interface MedicationsQuery {
  /** The patient's. */
  username: string;
  /** Also what they no longer take, page by page; otherwise everything that they take now. */
  isToShowHistory?: boolean;
  pageNumber?: number;
}

const medicationsPerPage = 10;

const medications = listOf(nested(() => MedicationModel));

export class MedicationsDataSource {
  /** Throws when it fails. */
  async getMedications({ username, isToShowHistory = false, pageNumber = 1 }: MedicationsQuery) {
    const page = { showHistory: true, itemsPerPage: medicationsPerPage, pageNumber };
    const response = await dioClient.get('/rest/Mobile/Mhr/Medication', {
      queryParameters: { username, ...(isToShowHistory && page) },
    });
    return medications.read(response.dataOrFail('Error getting medications'));
  }
}

register(MedicationsDataSource, () => new MedicationsDataSource());
