export enum PasswordRecoveryMethod {
  /** No channel is chosen yet. */
  none = 'none',
  email = 'email',
  sms = 'sms',
}
