import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { getIt, register } from '@/core/injection/get_it';
import { OfflineRepository, signedInOwner } from '@/core/offline/offline.repository';
import { listOf, nested } from '@/models/record';
import type { ScheduledTask } from '@/models/task.model';
import { dioClient } from '@/network/dio_client';
import { NetworkResponseModel } from '@/network/network_response.model';
import * as Utils from '@/utils/utils';
import { TaskPropertiesModel } from './task_properties.model';
import type { EditedTask, Occurrence, TaskStatus } from './task_requests';

/** Somebody waits while the server is asked what it has. */
const checkMs = 5000;

const properties = listOf(nested(() => TaskPropertiesModel));

const jsonOf = (task: ScheduledTask) => JSON.stringify(task.toJson());

const occurrenceFields = ({ taskId, periodIndex }: Occurrence) => ({
  idTask: String(taskId),
  periodIndex: String(periodIndex),
});

/** The requests about tasks. Each throws when it fails. */
export class TasksDataSource {
  /** The outcomes whose fate is unknown: their next attempt may be the second one that arrives. */
  private readonly unanswered = new Set<string>();

  async getTaskProperties() {
    const response = await dioClient.get('/rest/WsDataManager/Activities');
    return properties.read(response.dataOrFail('Error getting activities'));
  }

  async scheduleTask(entityIds: readonly number[], task: ScheduledTask) {
    const body = { task: jsonOf(task), idEntities: entityIds.join(',') };
    const response = await dioClient.post('/rest/WsDataManager/Task/New', { body });
    response.dataOrFail('Error scheduling task');
  }

  async scheduleAppointmentTask(entityId: number, task: ScheduledTask) {
    const body = { task: jsonOf(task), idEntity: String(entityId) };
    const response = await dioClient.post('/rest/WsDataManager/Appointment/New', { body });
    response.dataOrFail('Error scheduling appointment task');
  }

  async editTask(kind: 'Task' | 'MedicationTask' | 'Appointment', edited: EditedTask) {
    const { taskId, entityId, periodNumber, task } = edited;
    const idPeriod = periodNumber === null ? {} : { idPeriod: String(periodNumber) };
    const body = { idEntity: entityId, task: jsonOf(task), ...idPeriod };
    const response = await dioClient.put(`/rest/WsDataManager/${kind}/${taskId}`, { body });
    response.dataOrFail('Error editing task');
  }

  /** Where no answer comes, `isGone` finds out whether it was only that. */
  async deleteTask(entityId: string, taskId: number, isGone: () => Promise<boolean>) {
    const queryParameters = { idEntity: entityId };
    const response = await dioClient.delete(`/rest/WsDataManager/Task/${taskId}`, { queryParameters });
    if (response.statusCode === -1 && (await isGone())) return;
    response.dataOrFail('Error deleting task');
  }

  /** Without a network and an answer, the outcome waits on the phone, for the person with this user name. */
  async setTaskStatus({ done, expired, observations, listed, ...occurrence }: TaskStatus, userName: string) {
    const body = {
      ...occurrenceFields(occurrence),
      done: String(done),
      expired: String(expired),
      observations,
    };
    const repository = getIt(OfflineRepository);
    const key = `${body.idTask}/${body.periodIndex}/${body.done}`;
    const hasArrived = () => repository.hasArrived({ body, listed }, userName);
    const isRepeated = this.unanswered.delete(key);
    // Before the answer fails to come, the person may have signed out.
    const attempt = { queuedBy: signedInOwner(), listed, isSent: isRepeated || connectivityManager.canSend };
    const isThere = isRepeated && (await hasArrived());
    if (isThere) return;

    // While nobody can say whether the first attempt has arrived, another one could count as a second dose.
    const response =
      isThere === null
        ? new NetworkResponseModel(-1)
        : await dioClient.post('/rest/WsDataManager/Task/Done', { body });
    if (response.isSuccess) return;
    const isAnswered = response.statusCode !== -1;
    if (!isAnswered && !connectivityManager.hasConnectivity) {
      return repository.setCachedTask(body, userName, attempt);
    }
    // Asked to try again, the person would record a second dose where several are due, or take one.
    if (await Utils.atMost(checkMs, hasArrived(), null)) return;
    if (isRepeated || !isAnswered) this.unanswered.add(key);
    throw new Error('Error setting task status');
  }

  async endAppointmentTask(occurrence: Occurrence, isExternal: boolean) {
    const body = { ...occurrenceFields(occurrence), external: String(isExternal) };
    const response = await dioClient.post('/rest/WsDataManager/Task/EndAppointment', { body });
    response.dataOrFail('Error ending appointment task');
  }

  async setTaskExecutionTime(occurrence: Occurrence) {
    const body = occurrenceFields(occurrence);
    const response = await dioClient.post('/rest/WsDataManager/Task/TimeExecution', { body });
    response.dataOrFail('Error setting task execution time');
  }

  async requestAppointmentCall() {
    const response = await dioClient.post('/rest/Mobile/Agenda/Request/Appointment');
    response.dataOrFail('Error requesting appointment');
  }
}

register(TasksDataSource, () => new TasksDataSource());
