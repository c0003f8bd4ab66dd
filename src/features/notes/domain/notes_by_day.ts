import { isValid, parseISO, startOfDay } from 'date-fns';
import type { Note } from '../data/note.model';

export interface NotesOfDay {
  /** Null for notes that don't say when they were written. */
  day: Date | null;
  notes: readonly Note[];
}

/** In the order in which the days first occur. */
export function notesByDay(notes: readonly Note[]): readonly NotesOfDay[] {
  const days = new Map<number, Note[]>();
  for (const note of notes) {
    const key = startOfDay(parseISO(note.dateCreation ?? '')).getTime();
    days.set(key, [...(days.get(key) ?? []), note]);
  }
  return [...days].map(([key, ofDay]) => {
    const day = new Date(key);
    return { day: isValid(day) ? day : null, notes: ofDay };
  });
}
