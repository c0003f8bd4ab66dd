import { Attachment } from '@/models/attachment.model';
import { NoteCategory } from '@/models/note_category';
import { flag, integer, listOf, nested, omittable, optional, record, text } from '@/models/record';

/** What a patient or a carer has written into a patient's record. */
export class Note extends record({
  idNote: optional(integer),
  dateCreation: optional(text),
  message: optional(text),
  privateFlag: optional(flag),
  highlight: optional(flag),
  tags: optional(text),
  attachments: omittable(listOf(nested(() => Attachment))),
  /** The author's picture and name. */
  urlPhoto: optional(text),
  entityName: optional(text),
  notecategory: optional(text),
  owner: optional(flag),
  alertMessage: optional(text),
}) {
  /** Whatever the server calls otherwise is a report. */
  get category(): NoteCategory {
    return Object.values(NoteCategory).find((code) => code === this.notecategory) ?? NoteCategory.report;
  }
}
