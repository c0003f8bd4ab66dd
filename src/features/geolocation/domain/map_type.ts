import { optional, record, text } from '@/models/record';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';

export type MapType = 'normal' | 'satellite';

/**
 * Where the pictures of the maps come from, as "https://maps.example/{z}/{x}/{y}.png". Their server learns which
 * places are looked at, so the operator chooses it.
 */
export class MapTilesModel extends record({
  normal: optional(text),
  satellite: optional(text),
  /** Whom the pictures are owed to. */
  attribution: optional(text),
}) {
  /** Null when none is set up. */
  static fromSettings(): MapTilesModel | null {
    const setting = platform.remoteConfig.get('mapTiles');
    try {
      return setting ? MapTilesModel.fromJson(JSON.parse(setting)) : null;
    } catch (error) {
      Utils.logFailure(error);
      return null;
    }
  }
}
