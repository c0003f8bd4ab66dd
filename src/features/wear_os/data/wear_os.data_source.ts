import { register } from '@/core/injection/get_it';
import { platform } from '@/platform/platform';
import type { WearOsDataModel } from './wear_os_data.model';

/** Where the application on the watch looks for it. */
const path = '/auth_token_to_the_wearos';

/** Shares data with the watch. Each call throws when the phone can't. */
export class WearOsDataSource {
  isSupported = () => platform.watch.isSupported();
  configure = () => platform.watch.configure();

  /** Takes the place of what was shared before. Answers whether it is stored. */
  async share(data: WearOsDataModel): Promise<boolean> {
    await platform.watch.deleteDataItems(`wear://*${path}`);
    const item = { path, data: data.toJson() as Record<string, string>, isUrgent: true };
    return (await platform.watch.putDataItem(item)) !== null;
  }
}

register(WearOsDataSource, () => new WearOsDataSource());
