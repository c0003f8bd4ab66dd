import { ConfigHolder } from '@/core/configuration/config_holder';
import { getIt, register } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import type { TaskModel } from '@/models/task.model';
import { OfflineDataSource } from './offline.data_source';
import {
  OfflineRequestModel,
  OfflineRequestType,
  RequestOwner,
  type UserCacheModel,
} from './offline_request.model';
import { OfflineTaskModel, withOutcomes } from './offline_task.model';

const signedInOwner = () =>
  new RequestOwner({ username: sessionManager.credentials.username ?? '', apiUrl: ConfigHolder.apiUrl });

/**
 * Keeps what was done without a network until the server has it. Several people can use one phone: everyone
 * sees, sends and clears only what they have queued themselves, for whomever it was.
 */
export class OfflineRepository {
  constructor(private readonly dataSource: OfflineDataSource) {}

  /** Keeps the outcome of a task of the patient with this user name. On the disk when it resolves. */
  async setCachedTask(body: OfflineRequestModel['body'], userName: string) {
    const queuedBy = signedInOwner();
    if (!queuedBy.username) throw new Error('Nobody is signed in who could send this later');
    const url = '/rest/WsDataManager/Task/Done';
    const type = OfflineRequestType.completedTask;
    await this.dataSource.store(new OfflineRequestModel({ url, type, body, queuedBy }), userName);
  }

  /** What waits for this person. */
  async getAllRequests(userName: string): Promise<OfflineRequestModel[]> {
    const requests = await this.dataSource.getAllRequests(userName);
    return requests.filter((request) => this.isOwn(request));
  }

  /** What waits for anyone. */
  async getQueues(): Promise<Pick<UserCacheModel, 'userName' | 'requests'>[]> {
    const userNames = await this.dataSource.getUserNames();
    return Promise.all(
      userNames.map(async (userName) => ({ userName, requests: await this.getAllRequests(userName) })),
    );
  }

  /** The tasks of this person as they will be once the server knows the outcomes that wait. */
  async getCachedTasks(tasks: readonly TaskModel[], userName: string): Promise<TaskModel[]> {
    const outcomes = (await this.getAllRequests(userName))
      .filter(({ type }) => type === OfflineRequestType.completedTask)
      .map(({ body }) => OfflineTaskModel.fromBody(body));
    return tasks.map((task) => withOutcomes(task, outcomes));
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
