import { integer, optional, record, text } from '@/models/record';

/** A patient who has, or could get, a survey or a help video. */
export class AssignedPatientModel extends record({
  idEntity: optional(integer),
  name: optional(text),
  username: optional(text),
  /** Relative to the server's base address. */
  imgUrl: optional(text),
  institutionName: optional(text),
  /** The patient's assignment of the survey. */
  idSession: optional(integer),
}) {}
