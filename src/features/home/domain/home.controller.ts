import { BaseController } from '@/core/domain/base_controller';
import { getIfMade } from '@/core/injection/get_it';
import { offlineManager } from '@/core/offline/offline_manager';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementController } from '@/features/measurements/domain/measurement.controller';
import * as Utils from '@/utils/utils';

/** How long a logout tries to send what was done without a network. */
const sendingLimitMs = 5000;

export class HomeController extends BaseController {
  isLoggingOut = false;

  constructor() {
    super();
    this.endWithThis(sessionManager.userUpdatedStream.listen(() => this.notifyListeners()));
    this.endWithThis(sessionManager.profileSwitched.listen(() => this.notifyListeners()));
    if (sessionManager.dataReloadPending) this.reloadData();
  }

  get name() {
    return sessionManager.userProfile?.name ?? '';
  }

  /**
   * Signs out, once everything that waits is at the server. Where that can't be, the person decides: signing out
   * deletes it.
   */
  async logOut(confirmLoss: () => Promise<boolean>) {
    if (this.isLoggingOut) return;
    this.setLoggingOut(true);
    try {
      if ((await this.hasUnsent()) && !(await confirmLoss())) return;
      await sessionManager.logOut();
    } finally {
      this.setLoggingOut(false);
    }
  }

  /** What can't be read can't be promised to be safe either. */
  private async hasUnsent() {
    try {
      return (await offlineManager.sendBeforeLogout(sendingLimitMs)) > 0;
    } catch (error) {
      Utils.logFailure(error);
      return true;
    }
  }

  /** A logout has emptied the controllers that live on. Those that nobody has used yet load by themselves. */
  private reloadData() {
    sessionManager.dataReloadPending = false;
    getIfMade(MeasurementController)?.loadData().catch(Utils.logFailure);
  }

  private setLoggingOut(isLoggingOut: boolean) {
    this.isLoggingOut = isLoggingOut;
    this.notifyListeners();
  }
}
