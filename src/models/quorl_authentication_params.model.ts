import { record, text } from './record';

/** The login that the partner platform's own application hands over. */
export class QuorlAuthenticationParams extends record({
  userId: text,
  userPwd: text,
  instanceName: text,
  language: text,
}) {
  /** The password stays out of every log. */
  override toString() {
    return `QuorlAuthenticationParams(userId: ${this.userId}, instanceName: ${this.instanceName}, language: ${this.language})`;
  }
}
