import type { CredentialsModel } from './credentials.model';
import type { UserProfileModel } from './user_profile.model';

/** The server shows the picture to others under another path. */
const sharedImage = ({ imgUrl }: UserProfileModel) => imgUrl.replace('/rest/Ws', 'rest/');

/** A frame of the call signalling, as it travels. */
export class MessageContainer {
  constructor(readonly json: Readonly<Record<string, unknown>>) {}

  static fromJson(json: Record<string, unknown>) {
    return new MessageContainer(json);
  }

  /** Says who is at the other end of a new connection. */
  static authenticate(profile: UserProfileModel, credentials: CredentialsModel) {
    const { username, accessToken, profile: role } = credentials;
    const { name } = profile;
    const image = sharedImage(profile);
    return new MessageContainer({
      action: 'authentication',
      key: 'videoconference',
      issuer: { name, username, camControl: 'false', imgurl: image },
      authentication: { username, accessToken, name, role, imgUrl: image },
    });
  }

  static heartBeat({ username }: CredentialsModel) {
    return new MessageContainer({ key: 'hb', issuer: { username } });
  }

  get action(): string | null {
    return typeof this.json.action === 'string' ? this.json.action : null;
  }

  /** For the log: what the frame carries is nobody else's. */
  toString() {
    return `{ key: ${this.json.key ?? null}, action: ${this.action} }`;
  }
}
