import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { ReleaseNotesDataSource } from './release_notes.data_source';

export class ReleaseNotesRepository extends BaseRepository {
  constructor(private readonly dataSource: ReleaseNotesDataSource) {
    super();
  }

  /** Null for a version that has nothing to tell. */
  getReleaseNotes(version: string, language: string) {
    const work = () => this.dataSource.getReleaseNotes(version, language);
    return this.attempt('getReleaseNotes', work, null);
  }
}

register(ReleaseNotesRepository, () => new ReleaseNotesRepository(getIt(ReleaseNotesDataSource)));
