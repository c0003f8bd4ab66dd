import { BaseController } from '@/core/domain/base_controller';
import type { BatteryStatus } from '@/platform/battery/battery';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { NotificationTypeEnum, passiveModeNotices } from './notification_service_helper';

/** In percent, the lowest first. */
const warningLevels = [10, 21];

/** Warns when the battery runs low, and again when it is nearly empty. */
export class BatteryPassiveModeHelper extends BaseController {
  private warnedAt = Number.POSITIVE_INFINITY;

  async start() {
    const { status } = platform.battery;
    this.endWithThis(status.listen((found) => this.look(found)));
    this.look(status.value);
  }

  private look(status: BatteryStatus | null) {
    if (!status) return;
    const { level, isCharging } = status;
    // A phone may skip a level.
    const reached = warningLevels.find((limit) => level <= limit) ?? Number.POSITIVE_INFINITY;
    const isLower = reached < this.warnedAt;
    this.warnedAt = isCharging ? Number.POSITIVE_INFINITY : reached;
    if (isCharging) passiveModeNotices.takeBack(NotificationTypeEnum.lowBattery).catch(Utils.logFailure);
    if (!isLower || isCharging) return;
    void Utils.log('BatteryPassive shouldCharge!');
    passiveModeNotices.showNotification(NotificationTypeEnum.lowBattery).catch(Utils.logFailure);
  }
}
