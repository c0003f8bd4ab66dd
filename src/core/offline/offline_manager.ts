import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { getIt } from '@/core/injection/get_it';
import { followClock } from '@/core/listeners/clock.listener';
import { SessionState, sessionManager } from '@/core/session/session_manager';
import { dioClient } from '@/network/dio_client';
import { NetworkResponseModel } from '@/network/network_response.model';
import { CurrentStream } from '@/utils/event_stream';
import * as Utils from '@/utils/utils';
import { keptTasks } from './kept_answers';
import { OfflineRepository } from './offline.repository';
import { type OfflineRequestModel, OfflineRequestType } from './offline_request.model';

const settleLimitMs = 3000;

/** Of the refusals, these may be taken back: the others come again however often one asks. */
const passingRefusals = [401, 403, 408, 429];

const isRefusedForGood = (status: number) =>
  status >= 400 && status <= 499 && !passingRefusals.includes(status);

type Queues = Awaited<ReturnType<OfflineRepository['getQueues']>>;

/** Each outcome of a task after those that its list had before it. */
const inOrder = (queues: Queues) =>
  queues
    .flatMap(({ userName, requests }) => requests.map((waiting) => ({ userName, waiting })))
    .sort((a, b) => (a.waiting.listed?.times ?? 0) - (b.waiting.listed?.times ?? 0));

/**
 * Sends what was done without a network: at every sign-in, and whenever the network returns. Phones often report one before
 * anything gets through: what is left is tried again a minute later, and when the application comes to the front.
 */
export class OfflineManager {
  /** The server has refused something for good. Whoever tells the person so sets it back. */
  readonly hasRefusal = new CurrentStream(false);
  private lastReplay: Promise<boolean> = Promise.resolve(false);
  /** The latest replay has left something that may soon get through. */
  private hasLeft = false;
  /** The occurrences whose outcomes this person may not record now: to ask every minute would be of no use. */
  private readonly forbidden = new Set<string>();

  init() {
    connectivityManager.connectivityChangedStream.listen((isConnected) => {
      if (isConnected && this.isSessionActive) void this._syncOfflineData();
    });
    sessionManager.sessionStateStream.listen((state) => {
      if (state === SessionState.loggedIn) void this._syncOfflineData();
    });
    followClock(() => {
      if (this.hasLeft && this.isSessionActive) void this._syncOfflineData({ isRepeated: true });
    });
    sessionManager.onLogOut(({ losesUnsent }) => {
      this.hasRefusal.add(false);
      return losesUnsent ? getIt(OfflineRepository).clear() : undefined;
    });
    if (this.isSessionActive) void this._syncOfflineData();
  }

  get isSessionActive() {
    return sessionManager.isLoggedIn;
  }

  /**
   * Tries for a limited time to send what waits, and answers how much remains: a logout that the person asks
   * for would lose it.
   */
  async sendBeforeLogout(timeoutMs: number): Promise<number> {
    await Utils.atMost(timeoutMs, this._syncOfflineData(), undefined);
    const queues = await getIt(OfflineRepository).getQueues();
    return queues.flatMap(({ requests }) => requests).length;
  }

  /** Lets a sending that is under way end, within limits: a task list from before it would be out of date. */
  async settle() {
    await Utils.atMost(settleLimitMs, this.lastReplay, undefined);
  }

  /**
   * Answers whether the server has accepted anything. One replay follows the other, so that nothing is sent
   * twice, and what the earlier one could not send has another chance.
   */
  _syncOfflineData({ isRepeated = false } = {}): Promise<boolean> {
    this.lastReplay = this.lastReplay
      .then(() => this.replay(isRepeated))
      .catch((error) => {
        Utils.logFailure(error);
        this.hasLeft = true;
        return false;
      });
    return this.lastReplay;
  }

  private replay(isRepeated: boolean): Promise<boolean> {
    const repository = getIt(OfflineRepository);
    return repository.exclusively(() => {
      this.hasLeft = false;
      if (!isRepeated) this.forbidden.clear();
      return this.sendAll(repository);
    });
  }

  private async sendAll(repository: OfflineRepository): Promise<boolean> {
    let hasSent = false;
    const isForSession = (request: OfflineRequestModel) => this.isSessionActive && repository.isOwn(request);
    // What is due several times is counted by the server: its outcomes go one after the other, as they were tapped. They
    // can lie in two queues, since a carer's own list and the patient's can hold the same task.
    const unsent = new Set(this.forbidden);
    for (const { userName, waiting } of inOrder(await repository.getQueues())) {
      // While the last answer was on its way, the session may have ended or become somebody else's.
      if (!isForSession(waiting)) return hasSent;
      const occurrence = `${waiting.body.idTask}/${waiting.body.periodIndex}`;
      if (waiting.type !== OfflineRequestType.completedTask || unsent.has(occurrence)) continue;
      // Of what has left the phone before, only the answer may have been lost.
      const hasArrived = waiting.isSent && (await repository.hasArrived(waiting, userName));
      const request = await repository.markSent(waiting, userName);
      const { isSuccess, statusCode } = await this._handleOfflineTask(request, hasArrived);
      // One that nobody can be told about comes again at the person's next sign-in.
      const isRefused = isRefusedForGood(statusCode) && isForSession(request);
      if (!isSuccess && !isRefused) {
        unsent.add(occurrence);
        if (statusCode === 403) this.forbidden.add(occurrence);
        else this.hasLeft = true;
        continue;
      }
      // Out of the queue it would be due again on the list from before.
      await keptTasks.forget();
      await repository.remove(request, userName);
      if (isRefused) this.hasRefusal.add(true);
      else hasSent = true;
    }
    return hasSent;
  }

  /** Sends a request, unless the server has it already, or nobody can say whether it does. */
  private async _handleOfflineTask(request: OfflineRequestModel, hasArrived: boolean | null) {
    if (hasArrived) return new NetworkResponseModel(200);
    if (hasArrived === null || !getIt(OfflineRepository).isOwn(request)) return new NetworkResponseModel(-1);
    return dioClient.post(request.url, { body: request.body, role: request.role });
  }
}

export const offlineManager = new OfflineManager();
