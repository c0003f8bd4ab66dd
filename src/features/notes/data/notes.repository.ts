import { register } from '@/core/injection/get_it';
import type { AttachmentToSend } from '@/models/attachment_to_send.model';
import { NoteCategory } from '@/models/note_category';
import { listOf, nested } from '@/models/record';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';
import { Note } from './note.model';

const path = '/rest/WsDataManager/Note';

const notesPerPage = 10;

interface NotesQuery {
  /** The patient's. */
  username: string;
  /** All of them without it. */
  category?: NoteCategory | null;
  itemsPerPage?: number;
  pageNumber?: number;
  /** What the name of an attachment holds. */
  queryAttachment?: string;
}

interface NewNote {
  attachments: readonly AttachmentToSend[];
  message: string;
  category: NoteCategory;
  /** The patient's. */
  username: string;
}

const notes = listOf(nested(() => Note));

/** Requests count the categories from one. */
const numberOf = (category: NoteCategory) => Object.values(NoteCategory).indexOf(category) + 1;

export class NotesRepository extends BaseRepository {
  /** Null when they could not be read. */
  getNotes(query: NotesQuery) {
    const { username, category, itemsPerPage = notesPerPage, pageNumber = 1, queryAttachment } = query;
    const work = async () => {
      const queryParameters = {
        username,
        itemsPerPage,
        pageNumber,
        ...(category && { noteCategory: numberOf(category) }),
        ...(queryAttachment && { queryAttachment }),
      };
      const response = await dioClient.get(path, { queryParameters });
      return notes.read(response.dataOrFail('Error getting notes'));
    };
    return this.attempt('getNotes', work, null);
  }

  /** Whether the server has taken it. */
  sendNote({ attachments, message, category, username }: NewNote) {
    return this.succeeds('sendNote', async () => {
      const body = {
        username,
        message,
        isPrivate: false,
        isHighlight: false,
        noteCategory: numberOf(category),
        tags: ';;;',
        attachments: `[${attachments.map((attachment) => JSON.stringify(attachment)).join(', ')}]`,
      };
      const response = await dioClient.post(path, { body });
      response.dataOrFail('Error sending note');
    });
  }
}

register(NotesRepository, () => new NotesRepository());
