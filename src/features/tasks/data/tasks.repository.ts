import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { getIt, register } from '@/core/injection/get_it';
import { keptTasks } from '@/core/offline/kept_answers';
import { OfflineRepository } from '@/core/offline/offline.repository';
import { offlineManager } from '@/core/offline/offline_manager';
import type { ScheduledTask } from '@/models/task.model';
import { BaseRepository } from '@/network/base_repository';
import { NetworkResponseModel } from '@/network/network_response.model';
import * as Utils from '@/utils/utils';
import { type EditedTask, type Occurrence, outcomeFields, type TaskStatus } from './task_requests';
import { TasksDataSource } from './tasks.data_source';

/** Somebody waits while the server is asked what it has. */
const checkMs = 5000;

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

  /**
   * Records what became of a task of the person with this user name. Without a network and an answer it waits on the
   * phone until it can be sent, and counts as done.
   */
  setTaskStatus(status: TaskStatus, userName: string) {
    return this.succeeds('setTaskStatus', () => this.recordOutcome(status, userName));
  }

  private async recordOutcome(status: TaskStatus, userName: string) {
    const { listed } = status;
    const body = outcomeFields(status);
    const offline = getIt(OfflineRepository);
    const waiting = await offline.getWaitingOutcomes(body);
    if (waiting.length === 0) return offline.whileRecording(body, () => this.sendOutcome(status, userName));

    // What is due several times is counted by the server: sent before the others, this one would pass for one of them.
    // One that the list hadn't either was tapped in another window, and is the same dose.
    const isThis = (each: (typeof waiting)[number]) =>
      each.body.done === body.done && listed.equals(each.listed);
    if (!waiting.some(isThis)) await offline.setCachedTask(body, userName, listed);
    offlineManager._syncOfflineData().catch(Utils.logFailure);
  }

  private async sendOutcome(status: TaskStatus, userName: string) {
    const { listed } = status;
    const body = outcomeFields(status);
    const offline = getIt(OfflineRepository);
    const attempt = offline.requestOf(body, listed);
    const isRepeated = await offline.isRepeated(attempt);
    const { canSend } = connectivityManager;
    const request = attempt.copyWith({ isSent: isRepeated || canSend, sentAt: canSend ? Date.now() : 0 });
    // On the disk before it leaves: wherever the application is closed, the dose is neither lost nor due again.
    const storing = offline.store(request, userName);
    await storing.catch(async () => {
      if (canSend) await keptTasks.forget();
    });

    // While nobody can say whether the first attempt has arrived, another one could count as a second dose.
    const hasArrived = isRepeated && (await offline.hasArrived(request, userName));
    const response =
      hasArrived === null
        ? new NetworkResponseModel(-1)
        : !hasArrived && (await this.dataSource.setTaskStatus(body, request.role));
    if (!response || response.isSuccess) return offline.settle(request, userName);

    const isAnswered = response.statusCode !== -1;
    const isOffline = !isAnswered && !connectivityManager.hasConnectivity;
    // Who has been signed out sends it after the next sign-in.
    if (isOffline || !offline.isOwn(request)) {
      await storing;
      // The network may have returned by now: then it may have let the outcome through, and found nothing that waits.
      await offline.markSent(request, userName);
      if (connectivityManager.hasConnectivity) offlineManager._syncOfflineData().catch(Utils.logFailure);
      return;
    }
    // Asked to try again, the person would record a second dose where several are due, or take one.
    if (await Utils.atMost(checkMs, offline.hasArrived(request, userName), null))
      return offline.settle(request, userName);
    if (isRepeated || !isAnswered) await offline.withdraw(request, userName);
    else await offline.remove(request, userName);
    throw new Error('Error setting task status');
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
