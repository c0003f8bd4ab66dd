import { integer, optional, record, text } from '@/models/record';

/** Stand for people whose entity ids are known only when a task is sent. */
export const Executant = { patient: -1, myself: -2 } as const;

/** Who is to carry out a new task. */
export class ExecutantModel extends record({
  idEntity: integer,
  name: optional(text),
  /** Empty when there is none. */
  imgUrl: text,
}) {}
