import { register } from '@/core/injection/get_it';

/** By version, then by language. */
type ReleaseNotes = Record<string, Record<string, string>>;

/** A new version brings its notes along. */
export class ReleaseNotesDataSource {
  async getReleaseNotes(version: string, language: string): Promise<string | null> {
    const { default: notes }: { default: ReleaseNotes } = await import('@assets/release_notes.json');
    return notes[version]?.[language] ?? null;
  }
}

register(ReleaseNotesDataSource, () => new ReleaseNotesDataSource());
