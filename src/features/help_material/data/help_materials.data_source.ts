import { register } from '@/core/injection/get_it';
import { AssignedPatientModel } from '@/features/surveys/data/assigned_patient.model';
import { listOf, nested } from '@/models/record';
import { dioClient } from '@/network/dio_client';

const path = '/rest/Mobile/HelpVideo';

const patients = listOf(nested(() => AssignedPatientModel));

/** The requests about help videos. Each throws when it fails. */
export class HelpMaterialsDataSource {
  async getHelpVideoAssignedPatients(idVideo: number) {
    const response = await dioClient.get(`${path}/Assigned/Patients`, { queryParameters: { idVideo } });
    return patients.read(response.dataOrFail('Error getting help video assigned patients'));
  }

  async unassignHelpVideo(idVideo: number, username: string) {
    const response = await dioClient.delete(`${path}/Assign`, { queryParameters: { username, idVideo } });
    response.dataOrFail('Error unassigning help video');
  }
}

register(HelpMaterialsDataSource, () => new HelpMaterialsDataSource());
