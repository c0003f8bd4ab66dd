import { PagedListController } from '@/core/domain/paged_list.controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { NoteCategory } from '@/models/note_category';
import * as Utils from '@/utils/utils';
import type { Note } from '../data/note.model';
import { NotesRepository } from '../data/notes.repository';

/** All notes in somebody's record, or those that are asked for. */
export class HistoryNoteController extends PagedListController<Note> {
  selectedCategory: NoteCategory | null = null;
  /** True for what only carers can read, false for the rest; null for both. */
  showPrivate: boolean | null = null;
  /** The same with important notes. */
  showHighlight: boolean | null = null;
  private readonly username = sessionManager.personInView.username;

  constructor() {
    super();
    if (this.isInformalCareTaker) this.selectedCategory = NoteCategory.report;
    this.load().catch(Utils.logFailure);
  }

  /** They see the reports, and nothing else. */
  get isInformalCareTaker() {
    return sessionManager.hasProfile(['ICT']);
  }

  /** The server knows only the filter by category. */
  get shownNotes() {
    const passes = (wanted: boolean | null, value: boolean | null) => wanted === null || wanted === !!value;
    return this.items.filter(
      ({ privateFlag, highlight }) =>
        passes(this.showPrivate, privateFlag) && passes(this.showHighlight, highlight),
    );
  }

  get isFiltered() {
    const { selectedCategory, showPrivate, showHighlight } = this;
    const isChosen = selectedCategory !== null && !this.isInformalCareTaker;
    return isChosen || showPrivate !== null || showHighlight !== null;
  }

  setSelectedCategory(category: NoteCategory | null) {
    if (category === this.selectedCategory) return;
    this.selectedCategory = category;
    this.load().catch(Utils.logFailure);
  }

  setShowPrivate(value: boolean) {
    this.showPrivate = value;
    this.notifyListeners();
  }

  setShowHighlight(value: boolean) {
    this.showHighlight = value;
    this.notifyListeners();
  }

  protected idOf = ({ idNote }: Note) => idNote;

  protected async getPage(pageNumber: number) {
    const { username, selectedCategory: category } = this;
    if (!username) return null;
    return getIt(NotesRepository).getNotes({ username, category, pageNumber });
  }
}
