import { integer, optional, record, text } from '@/models/record';

/** A help video that a patient has. */
export class HelpVideoModel extends record({
  idVideo: optional(integer),
  title: optional(text),
  /** The theme that it belongs to. */
  group: optional(text),
  videoUrl: optional(text),
  imageThumbnail: optional(text),
  duration: optional(integer),
}) {}
