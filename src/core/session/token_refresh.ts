import type { CredentialsModel } from '@/models/credentials.model';
import { authenticationRepository } from '@/repositories/authentication.repository';
import * as Utils from '@/utils/logging';

/** Whose token is renewed. */
interface Session {
  readonly credentials: CredentialsModel;
  setAccessToken(accessToken: string, expiresIn: number): Promise<void>;
  endRefused(refreshToken: string): Promise<void>;
}

/** Renews the access token once for all requests that were refused with it. */
export class TokenRefresh {
  private pending: Promise<boolean> | undefined;

  constructor(private readonly session: Session) {}

  /** Answers whether a request that was sent with the given token can be sent again. */
  renew(refusedToken: string | null): Promise<boolean> {
    const { accessToken } = this.session.credentials;
    // Another request has renewed it in the meantime.
    if (!this.pending && accessToken && accessToken !== refusedToken) return Promise.resolve(true);
    this.pending ??= this.run().finally(() => {
      this.pending = undefined;
    });
    return this.pending;
  }

  private async run(): Promise<boolean> {
    const { session } = this;
    try {
      void Utils.log('try to refresh token...');
      const { refreshToken } = session.credentials;
      if (!refreshToken) throw new Error('There is no refresh token');
      const answer = await authenticationRepository.refreshAccessToken(refreshToken);
      // The session that asked is over, or somebody else's by now.
      if (session.credentials.refreshToken !== refreshToken) return false;
      if (answer === 'refused') {
        void Utils.log('Refresh token invalid, logout...');
        await session.endRefused(refreshToken);
        return false;
      }
      // Without an answer the session stays: the next request tries again.
      if (!answer) return false;
      await session.setAccessToken(answer.accessToken ?? '', answer.expiresIn ?? 0);
      void Utils.log('Token refreshed. Retrying request.');
      return true;
    } catch (error) {
      await Utils.logError(`Error to refresh token: ${error}`);
      return false;
    }
  }
}
