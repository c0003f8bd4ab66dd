import { useLocalizations } from '@/core/domain/use_controller';
import * as Utils from '@/utils/utils';
import type { NotesOfDay } from '../domain/notes_by_day';
import { NoteCardWidget } from './note_card.widget';

/** Notes under the day on which they were written. */
export function NoteDay({ day, notes }: NotesOfDay) {
  const texts = useLocalizations();
  return (
    <section>
      {day && <h3 className="pt-8 pb-12 font-semibold">{Utils.getFullWrittenDate(day, texts)}</h3>}
      {notes.map((note, index) => (
        <NoteCardWidget key={note.idNote ?? -index} note={note} />
      ))}
    </section>
  );
}
