import { register } from '@/core/injection/get_it';
import { AssignedPatientModel } from '@/features/sharing/data/assigned_patient.model';
import { listOf, nested } from '@/models/record';
import { dioClient } from '@/network/dio_client';
import { listText } from '@/network/list_text';
import { AvailableHelpVideo } from './available_help_video.model';
import { HelpVideoModel } from './help_video.model';

const patientPath = '/rest/WsDataManager/HelpVideo';
const carerPath = '/rest/Mobile/HelpVideo';

const helpVideos = listOf(nested(() => HelpVideoModel));
const availableHelpVideos = listOf(nested(() => AvailableHelpVideo));
const patients = listOf(nested(() => AssignedPatientModel));

/** The requests about help videos. Each throws when it fails. */
export class HelpMaterialsDataSource {
  async getHelpVideos(username: string) {
    const response = await dioClient.get(patientPath, { queryParameters: { username } });
    return helpVideos.read(response.dataOrFail('Error getting help videos'));
  }

  /** The catalogue, or what of it one patient may get. */
  async getAvailableHelpVideos(username?: string) {
    const queryParameters = username === undefined ? {} : { username };
    const response = await dioClient.get(`${carerPath}/Available`, { queryParameters });
    return availableHelpVideos.read(response.dataOrFail('Error getting available help videos'));
  }

  async getHelpVideoAssignedPatients(idVideo: number) {
    const response = await dioClient.get(`${carerPath}/Assigned/Patients`, { queryParameters: { idVideo } });
    return patients.read(response.dataOrFail('Error getting help video assigned patients'));
  }

  /** Patients who may still get all of these videos. */
  async getHelpVideoUnassignedPatients(ids: readonly number[]) {
    const response = await dioClient.get(`${carerPath}/Unassigned/Patients`, {
      queryParameters: { idVideos: listText(ids) },
    });
    return patients.read(response.dataOrFail('Error getting help video unassigned patients'));
  }

  async assignHelpVideos(ids: readonly number[], usernames: readonly string[]) {
    const body = { usernames: listText(usernames), idVideos: listText(ids) };
    const response = await dioClient.post(`${carerPath}/Assign`, { body });
    response.dataOrFail('Error assigning help videos');
  }

  async unassignHelpVideo(idVideo: number, username: string) {
    const response = await dioClient.delete(`${carerPath}/Assign`, {
      queryParameters: { username, idVideo },
    });
    response.dataOrFail('Error unassigning help video');
  }
}

register(HelpMaterialsDataSource, () => new HelpMaterialsDataSource());
