import { register } from '@/core/injection/get_it';
import { PatientModel } from '@/models/patient.model';
import { listOf, nested } from '@/models/record';
import { dioClient } from '@/network/dio_client';

const patients = listOf(nested(() => PatientModel));

/** The requests about a carer's patients. Each throws when it fails. */
export class PatientsDataSource {
  async getPatients() {
    const response = await dioClient.get('/rest/WsDataManager/Patients');
    return patients.read(response.dataOrFail('Error getting patients'));
  }
}

register(PatientsDataSource, () => new PatientsDataSource());
