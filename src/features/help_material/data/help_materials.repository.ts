import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { HelpMaterialsDataSource } from './help_materials.data_source';

/** Help videos and who has them. What fails is logged and answered with null, or false. */
export class HelpMaterialsRepository extends BaseRepository {
  constructor(private readonly dataSource: HelpMaterialsDataSource) {
    super();
  }

  getHelpVideoAssignedPatients(idVideo: number) {
    const work = () => this.dataSource.getHelpVideoAssignedPatients(idVideo);
    return this.attempt('getHelpVideoAssignedPatients', work, null);
  }

  unassignHelpVideo(idVideo: number, username: string) {
    return this.succeeds('unassignHelpVideo', () => this.dataSource.unassignHelpVideo(idVideo, username));
  }
}

register(HelpMaterialsRepository, () => new HelpMaterialsRepository(getIt(HelpMaterialsDataSource)));
