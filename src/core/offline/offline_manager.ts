import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { getIt } from '@/core/injection/get_it';
import { SessionState, sessionManager } from '@/core/session/session_manager';
import { dioClient } from '@/network/dio_client';
import * as Utils from '@/utils/utils';
import { OfflineRepository } from './offline.repository';
import { type OfflineRequestModel, OfflineRequestType } from './offline_request.model';

const settleLimitMs = 3000;

/** Sends what was done without a network: at every sign-in, and whenever the network returns. */
export class OfflineManager {
  private lastReplay: Promise<boolean> = Promise.resolve(false);

  init() {
    connectivityManager.connectivityChangedStream.listen((isConnected) => {
      if (isConnected && this.isSessionActive) void this._syncOfflineData();
    });
    sessionManager.sessionStateStream.listen((state) => {
      if (state === SessionState.loggedIn) void this._syncOfflineData();
    });
    sessionManager.onLogOut(({ losesUnsent }) =>
      losesUnsent ? getIt(OfflineRepository).clear() : undefined,
    );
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
  _syncOfflineData(): Promise<boolean> {
    this.lastReplay = this.lastReplay
      .then(() => this.replay())
      .catch((error) => {
        Utils.logFailure(error);
        return false;
      });
    return this.lastReplay;
  }

  private replay(): Promise<boolean> {
    const repository = getIt(OfflineRepository);
    return repository.exclusively(() => this.sendAll(repository));
  }

  private async sendAll(repository: OfflineRepository): Promise<boolean> {
    let hasSent = false;
    for (const { userName, requests } of await repository.getQueues()) {
      for (const request of requests) {
        // While the last answer was on its way, the session may have ended or become somebody else's.
        if (!this.isSessionActive || !repository.isOwn(request)) return hasSent;
        if (request.type !== OfflineRequestType.completedTask) continue;
        const { isSuccess } = await this._handleOfflineTask(request);
        if (!isSuccess) continue;
        await repository.remove(request, userName);
        hasSent = true;
      }
    }
    return hasSent;
  }

  private _handleOfflineTask({ url, body }: OfflineRequestModel) {
    return dioClient.post(url, { body });
  }
}

export const offlineManager = new OfflineManager();
