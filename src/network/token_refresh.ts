import { sessionManager } from '@/core/session/session_manager';
import { authenticationRepository } from '@/repositories/authentication.repository';
import * as Utils from '@/utils/logging';

/** Renews the access token once for all requests that were refused with it. */
export class TokenRefresh {
  private pending: Promise<boolean> | undefined;

  /** Answers whether a request that was sent with the given token can be sent again. */
  renew(refusedToken: string | null): Promise<boolean> {
    const { accessToken } = sessionManager.credentials;
    // Another request has renewed it in the meantime.
    if (!this.pending && accessToken && accessToken !== refusedToken) return Promise.resolve(true);
    this.pending ??= this.run().finally(() => {
      this.pending = undefined;
    });
    return this.pending;
  }

  private async run(): Promise<boolean> {
    try {
      void Utils.log('try to refresh token...');
      const { refreshToken } = sessionManager.credentials;
      if (!refreshToken) throw new Error('There is no refresh token');
      const answer = await authenticationRepository.refreshAccessToken(refreshToken);
      // The session that asked is over, or somebody else's by now.
      if (sessionManager.credentials.refreshToken !== refreshToken) return false;
      if (answer === 'refused') {
        void Utils.log('Refresh token invalid, logout...');
        await sessionManager.logOut({ isForced: true });
        return false;
      }
      // Without an answer the session stays: the next request tries again.
      if (!answer) return false;
      await sessionManager.setAccessToken(answer.accessToken ?? '', answer.expiresIn ?? 0);
      void Utils.log('Token refreshed. Retrying request.');
      return true;
    } catch (error) {
      await Utils.logError(`Error to refresh token: ${error}`);
      return false;
    }
  }
}

export const tokenRefresh = new TokenRefresh();
