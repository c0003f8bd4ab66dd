import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { PagedListController } from '@/core/domain/paged_list.controller';
import { getIt } from '@/core/injection/get_it';
import { Listeners } from '@/core/listeners/listeners';
import { NoteCategory } from '@/models/note_category';
import * as Utils from '@/utils/utils';
import type { Note } from '../data/note.model';
import type { NoteAttachmentModel } from '../data/note_attachment.model';
import { NotesRepository } from '../data/notes.repository';

/** Shorter texts would find too much. */
const shortestQuery = 3;

/** The files in somebody's reports. */
export class FilesScreenController extends PagedListController<Note> {
  searchTerm = '';
  /** What the server was asked for. */
  private query = '';

  constructor(private readonly username: string) {
    super();
    this.load().catch(Utils.logFailure);
    // A note that takes its time may arrive when its own screen has closed.
    this.endWithThis(Listeners.noteListener.listen(() => void this.refresh().catch(Utils.logFailure)));
  }

  /** One for each file, and one for each report without any. */
  get shownAttachments(): readonly NoteAttachmentModel[] {
    const rows = this.items.flatMap(({ attachments, message, urlPhoto, dateCreation }) =>
      (attachments?.length ? attachments : [null]).map((attachment) => ({
        ...{ message, urlPhoto, dateCreation, attachment },
      })),
    );
    // Without a network, what has been loaded is searched.
    if (this.searchTerm === this.query || connectivityManager.hasConnectivity) return rows;
    return rows.filter(({ attachment }) => attachment && Utils.isFound(this.searchTerm, attachment.name));
  }

  setSearchTerm(term: string) {
    this.searchTerm = term;
    const isAsked = connectivityManager.hasConnectivity && (term === '' || term.length >= shortestQuery);
    if (!isAsked || term === this.query) return this.notifyListeners();
    this.query = term;
    this.load().catch(Utils.logFailure);
  }

  /** Everything, as at the beginning. */
  async refresh() {
    this.searchTerm = '';
    this.query = '';
    await this.load();
  }

  protected idOf = ({ idNote }: Note) => idNote;

  protected getPage(pageNumber: number) {
    return getIt(NotesRepository).getNotes({
      username: this.username,
      category: NoteCategory.report,
      pageNumber,
      queryAttachment: this.query.trim(),
    });
  }
}
