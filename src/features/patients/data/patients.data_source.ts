import { register } from '@/core/injection/get_it';
import { PatientModel, PatientStatus } from '@/models/patient.model';
import { listOf, nested } from '@/models/record';
import { dioClient } from '@/network/dio_client';

const patients = listOf(nested(() => PatientModel));
const statuses = listOf(nested(() => PatientStatus));

/** The requests about a carer's patients. Each throws when it fails. */
export class PatientsDataSource {
  async getPatients() {
    const response = await dioClient.get('/rest/WsDataManager/Patients');
    return patients.read(response.dataOrFail('Error getting patients'));
  }

  async getPatientsStatus() {
    const queryParameters = {
      showAlerts: 'true',
      showMeasurements: 'true',
      showMeasurementNotExecuted: 'true',
      showNotifications: 'true',
      showTasks: 'true',
      showUnreadMessages: 'true',
    };
    const response = await dioClient.get('/rest/WsDataManager/Patients/Status', { queryParameters });
    return statuses.read(response.dataOrFail('Error getting patients status'));
  }
}

register(PatientsDataSource, () => new PatientsDataSource());
