import { randomUUID } from 'node:crypto';
import { Refusal } from './refusal';

const lifetimeSeconds = 3600;

interface AccessToken {
  username: string;
  expiresAt: number;
}

/** The access and refresh tokens that one instance has given out. */
export class Tokens {
  /** While true, every refresh is refused, as if the user had been signed out by the server. */
  refusesRefresh = false;
  private readonly access = new Map<string, AccessToken>();
  private readonly refresh = new Map<string, string>();

  issue(username: string) {
    const refreshToken = randomUUID();
    this.refresh.set(refreshToken, username);
    return this.reply(username, refreshToken);
  }

  /** A new access token; the refresh token stays valid. */
  renew(refreshToken: string) {
    const username = this.refresh.get(refreshToken);
    if (!username || this.refusesRefresh) {
      throw new Refusal(400, 'the refresh token is not valid', { error: 'invalid_grant' });
    }
    return { username, ...this.reply(username, refreshToken) };
  }

  /** Whose request it is, for the record: an expired token still has an owner. */
  owner(authorization: string | undefined) {
    return this.access.get(authorization?.replace(/^Bearer /, '') ?? '')?.username;
  }

  /** The user of a valid token. */
  verify(authorization: string | undefined) {
    if (!authorization?.startsWith('Bearer ')) throw new Refusal(401, 'there is no access token');
    return this.verifyToken(authorization.slice('Bearer '.length));
  }

  verifyToken(accessToken: string) {
    const token = this.access.get(accessToken);
    if (!token) throw new Refusal(401, 'the access token is not one of this server');
    if (token.expiresAt <= Date.now()) throw new Refusal(401, 'the access token has expired');
    return token.username;
  }

  expireAll() {
    for (const token of this.access.values()) token.expiresAt = 0;
  }

  private reply(username: string, refreshToken: string) {
    const accessToken = randomUUID();
    this.access.set(accessToken, { username, expiresAt: Date.now() + lifetimeSeconds * 1000 });
    return {
      token_type: 'Bearer',
      expires_in: lifetimeSeconds,
      refresh_token: refreshToken,
      access_token: accessToken,
    };
  }
}
