/** What can be done with a task that is due. */
export enum ActionTaskExecutionType {
  accept = 'accept',
  /** An appointment took place outside the application. */
  doneExternally = 'doneExternally',
  reject = 'reject',
  /** Its time has passed: the person says why. */
  expired = 'expired',
}
