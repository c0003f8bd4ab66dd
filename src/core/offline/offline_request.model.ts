import { anything, listOf, mapOf, nested, oneOf, record, text } from '@/models/record';

export enum OfflineRequestType {
  addMeasurement = 'addMeasurement',
  completedTask = 'completedTask',
}

/** Whose session has to send a request. */
export class RequestOwner extends record({ username: text, apiUrl: text }) {}

/** A request that waits for the network. */
export class OfflineRequestModel extends record({
  url: text,
  type: oneOf(OfflineRequestType),
  body: mapOf(anything),
  queuedBy: nested(() => RequestOwner),
}) {}

/** What waits for one person: a patient's own requests, and those that carers made for the patient. */
export class UserCacheModel extends record({
  userName: text,
  requests: listOf(nested(() => OfflineRequestModel)),
}) {}
