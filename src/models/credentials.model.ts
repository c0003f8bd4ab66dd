import { integer, named, optional, record, text, withDefault } from './record';

/** What the token service hands out, and under which profile and institution the user acts. */
export class CredentialsModel extends record({
  entity: optional(text),
  tokenType: named('token_type', optional(text)),
  /** Lifetime of the access token in seconds. */
  expiresIn: named('expires_in', optional(integer)),
  refreshToken: named('refresh_token', optional(text)),
  accessToken: named('access_token', optional(text)),
  username: withDefault(optional(text), ''),
  profile: withDefault(optional(text), ''),
  idInstitution: withDefault(integer, 0),
}) {
  /** Nobody is signed in. */
  static readonly empty = new CredentialsModel({
    entity: '',
    tokenType: '',
    expiresIn: 0,
    refreshToken: '',
    accessToken: '',
    username: '',
    profile: '',
    idInstitution: 0,
  });

  /** The tokens stay out of every log. */
  override toString() {
    return `CredentialsModel(username: ${this.username}, profile: ${this.profile}, idInstitution: ${this.idInstitution})`;
  }
}
