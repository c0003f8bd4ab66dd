import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { getIt, register } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import type { TaskModel } from '@/models/task.model';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';
import { dueEntriesIn } from '@/network/due_entries';
import * as Utils from '@/utils/logging';
import { keptTasks } from './kept_answers';
import { OfflineDataSource } from './offline.data_source';
import {
  type ActingRole,
  type ListedOutcomes,
  OfflineRequestModel,
  OfflineRequestType,
  type RequestOwner,
  taskDonePath,
  type UserCacheModel,
} from './offline_request.model';
import { countOutcomes, OfflineTaskModel, withOutcomes } from './offline_task.model';
import { presentRole, signedInOwner } from './signed_in_person';

type Outcome = Pick<OfflineRequestModel, 'body' | 'listed' | 'role'>;

/** Whatever else changes what is due. Outcomes see to the kept list by themselves. */
const isOtherChange = (path: string) =>
  path !== taskDonePath && /^\/rest\/WsDataManager\/(Task|MedicationTask|Appointment|Reminder)\//.test(path);

/**
 * Keeps what was done without a network until the server has it. Several people can use one phone: everyone
 * sees, sends and clears only what they have queued themselves, for whomever it was.
 */
export class OfflineRepository extends BaseRepository {
  /** What the server has taken, from here or from the task list itself: a list out of memory may be older. */
  private accepted: { outcome: OfflineTaskModel; acceptedAt: number }[] = [];

  constructor(private readonly dataSource: OfflineDataSource) {
    super();
    dioClient.acceptedRequests.listen(({ path, body, acceptedAt }) => {
      if (isOtherChange(path)) keptTasks.forget().catch(Utils.logFailure);
      if (path !== taskDonePath) return;
      this.accepted.push({ outcome: OfflineTaskModel.fromBody(body), acceptedAt });
    });
    sessionManager.onLogOut(() => {
      this.accepted = [];
    });
  }

  /** Keeps the outcome of a task of the patient with this user name. On the disk when it resolves. */
  async setCachedTask(
    body: OfflineRequestModel['body'],
    userName: string,
    attempt: {
      queuedBy?: RequestOwner;
      role?: ActingRole;
      listed?: ListedOutcomes;
      isSent?: boolean;
    } = {},
  ) {
    const { queuedBy = signedInOwner(), role = presentRole() } = attempt;
    if (!queuedBy.username) throw new Error('Nobody is signed in who could send this later');
    const type = OfflineRequestType.completedTask;
    const request = new OfflineRequestModel({ ...attempt, url: taskDonePath, type, body, queuedBy, role });
    await this.dataSource.store(request, userName);
  }

  /** Before a request leaves the phone, which may be switched off before the answer. Answers it as it waits then. */
  async markSent(request: OfflineRequestModel, userName: string): Promise<OfflineRequestModel> {
    if (request.isSent || !connectivityManager.canSend) return request;
    const sent = request.copyWith({ isSent: true });
    await this.dataSource.remove(request, userName, [sent]);
    return sent;
  }

  /**
   * Whether the server has an outcome that was sent without an answer: only the answer may have been lost. Null when
   * there is none now either.
   */
  hasArrived({ body, listed, role }: Outcome, userName: string) {
    const work = async () => {
      if (!listed) return false;
      const queryParameters = { date: listed.date, username: userName };
      const options = { queryParameters, role, isKept: false };
      const response = await dioClient.get('/rest/WsDataManager/Tasks', options);
      if (response.statusCode === -1) return null;
      const outcome = OfflineTaskModel.fromBody(body);
      const { tasks } = dueEntriesIn(response.dataOrFail('Error looking for an outcome'));
      const task = tasks.find(({ taskExecution }) => outcome.isFor(taskExecution));
      if (!task || countOutcomes(task, outcome.status) <= listed.times) return false;
      this.accepted.push({ outcome, acceptedAt: performance.now() });
      return true;
    };
    return this.attempt('hasArrived', work, false);
  }

  /** What waits for this person. */
  async getAllRequests(userName: string): Promise<OfflineRequestModel[]> {
    const requests = await this.dataSource.getAllRequests(userName);
    return requests.filter((request) => this.isOwn(request));
  }

  /** What has become of this occurrence of a task and waits, in whosever list it was ticked off. */
  getWaitingOutcomes({ idTask, periodIndex }: OfflineRequestModel['body']) {
    const work = async () =>
      (await this.getQueues())
        .flatMap(({ requests }) => requests)
        .filter(({ body }) => body.idTask === idTask && body.periodIndex === periodIndex);
    return this.attempt('getWaitingOutcomes', work, []);
  }

  /** Whether a list from the server can hold something that waits here all the same, for want of an answer. */
  async hasUnanswered(): Promise<boolean> {
    return (await this.getQueues()).some(({ requests }) => requests.some(({ isSent }) => isSent));
  }

  /** What waits for anyone. */
  async getQueues(): Promise<Pick<UserCacheModel, 'userName' | 'requests'>[]> {
    const userNames = await this.dataSource.getUserNames();
    return Promise.all(
      userNames.map(async (userName) => ({ userName, requests: await this.getAllRequests(userName) })),
    );
  }

  /**
   * The tasks with everything that was done since the server listed them: what waits, and, on a list out of memory, what
   * the server has taken after that was asked for. A carer's own list and the patient's can hold the same task.
   */
  async getCachedTasks(
    tasks: readonly TaskModel[],
    keptSince = Number.POSITIVE_INFINITY,
  ): Promise<TaskModel[]> {
    // Read first: whatever leaves the queue meanwhile has been accepted, or its refusal loads the list anew.
    const waiting = (await this.getQueues())
      .flatMap(({ requests }) => requests)
      .filter(({ type }) => type === OfflineRequestType.completedTask)
      .map(({ body }) => OfflineTaskModel.fromBody(body));
    const accepted = this.accepted
      .filter(({ acceptedAt }) => acceptedAt > keptSince)
      .map(({ outcome }) => outcome);
    return tasks.map((task) => withOutcomes(task, [...accepted, ...waiting]));
  }

  /** For sending what waits: another window of the application may be about to do the same. */
  exclusively<T>(work: () => Promise<T>): Promise<T> {
    return this.dataSource.exclusively(work);
  }

  /** Whether it is for the present session to send the request. */
  isOwn({ queuedBy }: OfflineRequestModel) {
    return queuedBy.equals(signedInOwner());
  }

  remove(request: OfflineRequestModel, userName: string) {
    return this.dataSource.remove(request, userName);
  }

  /** Gives up everything that the signed-in person has queued. */
  async clear() {
    // The session may end before the work does.
    const owner = signedInOwner();
    const userNames = await this.dataSource.getUserNames();
    await Promise.all(userNames.map((userName) => this.dataSource.removeAllOf(owner, userName)));
  }
}

register(OfflineRepository, () => new OfflineRepository(getIt(OfflineDataSource)));
