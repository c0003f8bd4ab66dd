import { register } from '@/core/injection/get_it';
import { integer, text } from '@/models/record';
import { decodeBody, joinAddress } from '@/network/request_encoding';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';
import { BadgeResponseModel } from './badge.model';

const timeoutMs = 20_000;

/** The rewards have a server of their own, the same for every instance; empty when the operator has none. */
function gamificationBaseUrl(): string {
  const setting = platform.remoteConfig.get('gamificationBaseUrl');
  return setting ? text.read(JSON.parse(setting)) : '';
}

/** The requests to the server of the rewards, which takes no access token. Each throws when it fails. */
export class RewardsDataSource {
  async coinAmmount(idEntity: number) {
    const path = `/gamification/api/coin-management/${idEntity}`;
    return integer.read(await this.get(path, 'Error brings coins data'));
  }

  async getBadgeData(idEntity: number) {
    const path = `/gamification/api/badge-management/list/catalog/${idEntity}`;
    return BadgeResponseModel.fromJson(await this.get(path, 'Error brings gamification data'));
  }

  badgeImageAddress(imageName: string) {
    const path = `/gamification/api/badge-management/${encodeURIComponent(imageName)}`;
    return joinAddress(gamificationBaseUrl(), path);
  }

  private async get(path: string, failure: string) {
    const response = await platform.http.send({
      method: 'GET',
      url: joinAddress(gamificationBaseUrl(), path, { isMobileAppRequest: true }),
      headers: {},
      timeoutMs,
      fingerprints: [],
    });
    if (response.status !== 200) throw new Error(failure);
    return decodeBody(response.body, response.headers['content-type'] ?? '', Utils.logFailure);
  }
}

register(RewardsDataSource, () => new RewardsDataSource());
