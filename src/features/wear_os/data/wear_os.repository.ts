import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { WearOsDataSource } from './wear_os.data_source';
import type { WearOsDataModel } from './wear_os_data.model';
import { WearOsErrorType } from './wear_os_error_type.enum';

const { unsupported, unknown } = WearOsErrorType;

/** Hands data to the watch in two steps. Each answers why it failed, or null. */
export class WearOsRepository extends BaseRepository {
  constructor(private readonly dataSource: WearOsDataSource) {
    super();
  }

  initialize(): Promise<WearOsErrorType | null> {
    const work = async () => {
      if (!(await this.dataSource.isSupported())) return unsupported;
      await this.dataSource.configure();
      return null;
    };
    return this.attempt('initialize', work, unsupported);
  }

  synchronizeData(data: WearOsDataModel): Promise<WearOsErrorType | null> {
    const work = async () => ((await this.dataSource.share(data)) ? null : unknown);
    return this.attempt('synchronizeData', work, unsupported);
  }
}

register(WearOsRepository, () => new WearOsRepository(getIt(WearOsDataSource)));
