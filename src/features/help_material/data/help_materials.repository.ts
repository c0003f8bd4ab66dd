import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { HelpMaterialsDataSource } from './help_materials.data_source';

/** Help videos and who has them. What fails is logged and answered with null, or false. */
export class HelpMaterialsRepository extends BaseRepository {
  constructor(private readonly dataSource: HelpMaterialsDataSource) {
    super();
  }

  getHelpVideos(username: string) {
    return this.attempt('getHelpVideos', () => this.dataSource.getHelpVideos(username), null);
  }

  /** The catalogue, or what of it one patient may get. */
  getAvailableHelpVideos({ username }: { username?: string } = {}) {
    const work = () => this.dataSource.getAvailableHelpVideos(username);
    return this.attempt('getAvailableHelpVideos', work, null);
  }

  getHelpVideoAssignedPatients(idVideo: number) {
    const work = () => this.dataSource.getHelpVideoAssignedPatients(idVideo);
    return this.attempt('getHelpVideoAssignedPatients', work, null);
  }

  /** Patients who may still get all of these videos. */
  getHelpVideoUnassignedPatients(ids: readonly number[]) {
    const work = () => this.dataSource.getHelpVideoUnassignedPatients(ids);
    return this.attempt('getHelpVideoUnassignedPatients', work, null);
  }

  assignHelpVideos(ids: readonly number[], usernames: readonly string[]) {
    return this.succeeds('assignHelpVideos', () => this.dataSource.assignHelpVideos(ids, usernames));
  }

  /** Whether the patient is without it now: also when only the answer was lost. */
  async unassignHelpVideo(idVideo: number, username: string) {
    const work = () => this.dataSource.unassignHelpVideo(idVideo, username);
    if (await this.succeeds('unassignHelpVideo', work)) return true;
    const holders = await this.getHelpVideoAssignedPatients(idVideo);
    return holders !== null && !holders.some((patient) => patient.username === username);
  }
}

register(HelpMaterialsRepository, () => new HelpMaterialsRepository(getIt(HelpMaterialsDataSource)));
