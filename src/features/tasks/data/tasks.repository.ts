import { getIt, register } from '@/core/injection/get_it';
import type { ScheduledTask } from '@/models/task.model';
import { BaseRepository } from '@/network/base_repository';
import { recordOutcome } from './record_outcome';
import type { EditedTask, Occurrence, TaskStatus } from './task_requests';
import { TasksDataSource } from './tasks.data_source';

/** The care plan's tasks. What fails is logged and answered with null, or false. */
export class TasksRepository extends BaseRepository {
  constructor(private readonly dataSource: TasksDataSource) {
    super();
  }

  /** Everything that a carer can ask of a patient, by category. */
  getTaskProperties() {
    return this.attempt('getTaskProperties', () => this.dataSource.getTaskProperties(), null);
  }

  scheduleTask(entityIds: readonly number[], task: ScheduledTask) {
    return this.succeeds('scheduleTask', () => this.dataSource.scheduleTask(entityIds, task));
  }

  scheduleAppointmentTask(entityId: number, task: ScheduledTask) {
    const work = () => this.dataSource.scheduleAppointmentTask(entityId, task);
    return this.succeeds('scheduleAppointmentTask', work);
  }

  /** For measurements and tasks of other kinds. */
  editScheduledTask(edited: EditedTask) {
    return this.succeeds('editScheduledTask', () => this.dataSource.editTask('Task', edited));
  }

  editMedicationTask(edited: EditedTask & { periodNumber: number }) {
    return this.succeeds('editMedicationTask', () => this.dataSource.editTask('MedicationTask', edited));
  }

  editAppointmentTask(edited: EditedTask) {
    return this.succeeds('editAppointmentTask', () => this.dataSource.editTask('Appointment', edited));
  }

  /** A series goes with all its occurrences. */
  deleteTask(entityId: string, taskId: number, isGone: () => Promise<boolean>) {
    return this.succeeds('deleteTask', () => this.dataSource.deleteTask(entityId, taskId, isGone));
  }

  /** What became of a task of the person with this user name. It counts as done while it waits for a network, too. */
  setTaskStatus(status: TaskStatus, userName: string) {
    return this.succeeds('setTaskStatus', () => recordOutcome(status, userName));
  }

  endAppointmentTask(occurrence: Occurrence, { isExternal }: { isExternal: boolean }) {
    const work = () => this.dataSource.endAppointmentTask(occurrence, isExternal);
    return this.succeeds('endAppointmentTask', work);
  }

  /** The call of an appointment is under way. */
  setTaskExecutionTime(occurrence: Occurrence) {
    const work = () => this.dataSource.setTaskExecutionTime(occurrence);
    return this.succeeds('setTaskExecutionTime', work);
  }

  /** Asks the care team for a call. */
  requestAppointmentCall() {
    return this.succeeds('requestAppointmentCall', () => this.dataSource.requestAppointmentCall());
  }
}

register(TasksRepository, () => new TasksRepository(getIt(TasksDataSource)));
