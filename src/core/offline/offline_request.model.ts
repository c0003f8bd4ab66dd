import {
  anything,
  flag,
  integer,
  listOf,
  mapOf,
  nested,
  omittable,
  oneOf,
  record,
  text,
  withDefault,
} from '@/models/record';

/** Where the outcome of a task goes, at once or later. */
export const taskDonePath = '/rest/WsDataManager/Task/Done';

export enum OfflineRequestType {
  addMeasurement = 'addMeasurement',
  completedTask = 'completedTask',
}

/** Whose session has to send a request. */
export class RequestOwner extends record({ username: text, apiUrl: text }) {}

/** As whom somebody acts: the server lets one role do what it refuses to another. */
export class ActingRole extends record({ profile: text, idInstitution: integer }) {}

/** What the task list said when the person tapped. */
export class ListedOutcomes extends record({
  /** The day on which the list has the occurrence. */
  date: text,
  /** How often it had such an outcome already. */
  times: integer,
}) {}

/** A request that waits for the network. */
export class OfflineRequestModel extends record({
  url: text,
  type: oneOf(OfflineRequestType),
  body: mapOf(anything),
  queuedBy: nested(() => RequestOwner),
  /** That of the tap. Missing in what earlier versions have stored, like the next one. */
  role: omittable(nested(() => ActingRole)),
  listed: omittable(nested(() => ListedOutcomes)),
  /** It has left the phone: the server may have it, though it gave no answer. */
  isSent: withDefault(flag, false),
  /** When the person's own attempt has left, in epoch milliseconds. */
  sentAt: withDefault(integer, 0),
  /** The person was told that it failed. It isn't sent again by itself, but the next attempt may be the second one that arrives. */
  isWithdrawn: withDefault(flag, false),
}) {}

/** The same for every outcome of one time that a task is due. */
export const occurrenceIn = ({ idTask, periodIndex }: OfflineRequestModel['body']) =>
  `${idTask}/${periodIndex}`;

/** Whether the later request is another attempt at what was withdrawn. */
export const isRetried = (earlier: OfflineRequestModel, later: OfflineRequestModel) =>
  earlier.isWithdrawn &&
  occurrenceIn(earlier.body) === occurrenceIn(later.body) &&
  earlier.body.done === later.body.done;

/** What waits for one person: a patient's own requests, and those that carers made for the patient. */
export class UserCacheModel extends record({
  userName: text,
  requests: listOf(nested(() => OfflineRequestModel)),
}) {}
