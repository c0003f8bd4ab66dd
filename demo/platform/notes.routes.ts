/*
 * Lists and writes the notes about a person and hands out the files attached to them. Notes and
 * their files live in `clinicalRecord`: the POST stores the files together with the note, the list
 * gives each file an address, and the last route answers at that address. `isSeenBy` guards
 * private notes in both the list and the download, and `personInView` settles whose notes may be
 * opened.
 */
import type { Note, NoteKind } from '../data/clinical_record';
import type { StoredFile } from '../data/files';
import { personInView } from './access';
import { fileAnswer } from './file_answer';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { digits, json, like, list, object, oneOf, optional, text } from './shapes';

/**
 * The order matters: requests name a category by its place, counted from 1, so "2" means HEALTH. A
 * new kind belongs at the end, and the accepted numbers in both routes must grow with it.
 */
const kinds: readonly NoteKind[] = ['OTHER', 'HEALTH', 'SOCIAL', 'REPORT'];

/**
 * Expects "1" to "4", which the shapes of both routes ensure; another number would give undefined
 * despite the `!`.
 */
const kindOf = (noteCategory: string) => kinds[Number(noteCategory) - 1]!;

const attachment = object({
  fileName: like(/^[^/\\]+\.\w+$/, 'a file name with an extension'),
  fileBase64: like(/^[A-Za-z0-9+/]+={0,2}$/, 'a file in Base64'),
});

/**
 * The address has no slash at its start, so the application resolves it against its own base. Its
 * path must stay in step with the download route below.
 */
const attachmentFor = ({ id, name, bytes }: StoredFile) => ({
  idAttachment: id,
  name,
  url: `rest/WsDataManager/Note/Attachment/${id}`,
  size: bytes.length,
});

/** What carers keep among themselves, a patient does not see: the page that it stands on is shorter. */
const isSeenBy = (profile: string, note: Note) => !note.isPrivate || !['USR', 'INS'].includes(profile);

export const notesRoutes = [
  signedIn(
    'GET',
    '/rest/WsDataManager/Note',
    {
      username: text,
      itemsPerPage: digits,
      pageNumber: digits,
      noteCategory: optional(oneOf('1', '2', '3', '4')),
      queryAttachment: optional(text),
    },
    (call) => {
      const { itemsPerPage, pageNumber, noteCategory, queryAttachment } = call.fields;
      // Both numbers matter: page 0 would give a negative start, and a page without items could
      // never show anything.
      if (itemsPerPage < 1 || pageNumber < 1) throw new Refusal(400, 'pages are counted from 1');
      const { username } = personInView(call, call.fields.username);
      // Page 3 with 10 items starts at position 20.
      const first = (pageNumber - 1) * itemsPerPage;
      // The first filter makes a new array, so the sort below leaves the stored notes in their
      // order. Private notes are taken out only after the slice, so hidden ones still use up
      // places: of 10 notes with 3 private, a patient gets 7.
      return call.data.clinicalRecord.notes
        .filter((note) => note.username === username)
        .filter(({ category }) => !noteCategory || category === kindOf(noteCategory))
        .filter(
          ({ files }) =>
            !queryAttachment ||
            files.some(({ name }) => name.toLowerCase().includes(queryAttachment.toLowerCase())),
        )
        .sort((a, b) => b.at.getTime() - a.at.getTime())
        .slice(first, first + itemsPerPage)
        .filter((note) => isSeenBy(call.profile, note))
        .map((note) => {
          // The author is looked up when the list is made, so name and photo are the present ones
          // and not those from the time of writing.
          const author = call.data.account(note.author)!;
          return {
            idNote: note.idNote,
            dateCreation: note.at.toISOString(),
            message: note.message,
            privateFlag: note.isPrivate,
            highlight: note.isHighlight,
            tags: ';;;',
            attachments: note.files.map(attachmentFor),
            urlPhoto: author.profile.imgUrl,
            entityName: author.person.name,
            notecategory: note.category,
            owner: author === call.account,
            alertMessage: note.alertMessage,
          };
        });
    },
  ),
  signedIn(
    'POST',
    '/rest/WsDataManager/Note',
    {
      username: text,
      message: text,
      isPrivate: oneOf('false'),
      isHighlight: oneOf('false'),
      noteCategory: oneOf('1', '2', '3', '4'),
      tags: oneOf(';;;'),
      attachments: json(list(attachment)),
    },
    (call) => {
      const { message, noteCategory, attachments } = call.fields;
      // Checked before anything is stored, as is the person below, so a refused note leaves no
      // files behind.
      if (call.profile === 'VOL') throw new Refusal(403, 'volunteers write no notes');
      const { username } = personInView(call, call.fields.username);
      // The author is the signed-in account and the time is the platform's own; neither is taken
      // from the request. The two flags can be constants because the shape accepts nothing but
      // "false" for them.
      call.data.clinicalRecord.addNote({
        ...{ username, author: call.account.username, at: new Date(), message },
        ...{ isPrivate: false, isHighlight: false, alertMessage: '' },
        category: kindOf(noteCategory),
        files: attachments.map(({ fileName, fileBase64 }) =>
          call.data.clinicalRecord.files.add(fileName, Buffer.from(fileBase64, 'base64')),
        ),
      });
    },
  ),
  signedIn(
    'GET',
    '/rest/WsDataManager/Note/Attachment/:id',
    {},
    (call) => {
      // The file is reached through the note that lists it, because the note holds what decides
      // about access: its owner and whether it is private.
      const note = call.data.clinicalRecord.notes.find(({ files }) => files.some(({ id }) => id === call.id));
      // A file of a hidden note gets the same answer as one that does not exist.
      if (!note || !isSeenBy(call.profile, note)) throw new Refusal(404, 'there is no such file');
      // The returned person is not needed. The call stands before the answer so that a refusal
      // from it keeps the file back.
      personInView(call, note.username);
      return fileAnswer(call.data.clinicalRecord.files.find(call.id)!);
    },
    { canLackTimeZone: true },
  ),
];
