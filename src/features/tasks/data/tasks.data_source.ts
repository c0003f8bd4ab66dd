import { register } from '@/core/injection/get_it';
import { listOf, nested } from '@/models/record';
import type { ScheduledTask } from '@/models/task.model';
import { dioClient } from '@/network/dio_client';
import { TaskPropertiesModel } from './task_properties.model';
import { type EditedTask, type Occurrence, occurrenceFields } from './task_requests';

const properties = listOf(nested(() => TaskPropertiesModel));

const jsonOf = (task: ScheduledTask) => JSON.stringify(task.toJson());

/** The requests about tasks. Each throws when it fails. `recordOutcome` sends what became of a task. */
export class TasksDataSource {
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

  /** Where no answer comes, or none came to an earlier attempt, `isGone` finds out whether it was only that. */
  async deleteTask(entityId: string, taskId: number, isGone: () => Promise<boolean>) {
    const queryParameters = { idEntity: entityId };
    const response = await dioClient.delete(`/rest/WsDataManager/Task/${taskId}`, { queryParameters });
    if ([-1, 404].includes(response.statusCode) && (await isGone())) return;
    response.dataOrFail('Error deleting task');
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
