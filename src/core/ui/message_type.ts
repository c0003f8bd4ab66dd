/** What a message reports. */
export enum MessageType {
  success = 'success',
  alert = 'alert',
  error = 'error',
}
