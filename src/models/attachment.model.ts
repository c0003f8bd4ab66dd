import { translator } from '@/core/localization/translator';
import { sessionManager } from '@/core/session/session_manager';
import { integer, optional, record, text } from './record';

/** A file that belongs to a note or to a chat message. */
export class Attachment extends record({
  idAttachment: optional(integer),
  name: optional(text),
  /** Relative to the server's base address, without a leading slash. */
  url: optional(text),
  /** In bytes. */
  size: optional(integer),
}) {
  /** Where a picture is fetched, below the server's base address. */
  get pathUrl() {
    const { profile, idInstitution } = sessionManager.credentials;
    return `/${this.url}?profile=${profile}&idInstitution=%5B${idInstitution}%5D&language=${translator.currentLanguage}`;
  }
}
