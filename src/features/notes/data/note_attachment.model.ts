import type { Attachment } from '@/models/attachment.model';

/** A row of the files screen: one attachment with what its note says about it, or a note without any. */
export interface NoteAttachmentModel {
  readonly message: string | null;
  readonly urlPhoto: string | null;
  readonly dateCreation: string | null;
  readonly attachment: Attachment | null;
}
