import { ConfigHolder } from '@/core/configuration/config_holder';
import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { WearOsRepository } from '../data/wear_os.repository';
import { WearOsDataModel } from '../data/wear_os_data.model';
import { WearOsErrorType } from '../data/wear_os_error_type.enum';

/** Hands the person's session to their watch, which speaks with the server by itself from then on. */
export class WearOsSyncController extends BaseController {
  isSyncing = false;
  /** How the last hand-off went, until that has been told. */
  result: boolean | null = null;
  errorType: WearOsErrorType | null = null;

  async synchronizeWearOS() {
    if (this.isSyncing) return;
    this.isSyncing = true;
    this.notifyListeners();
    this.errorType = await this.handOver();
    this.result = this.errorType === null;
    this.isSyncing = false;
    this.notifyListeners();
  }

  resetError() {
    this.result = null;
    this.errorType = null;
    this.notifyListeners();
  }

  private async handOver(): Promise<WearOsErrorType | null> {
    const repository = getIt(WearOsRepository);
    const failure = await repository.initialize();
    if (failure) return failure;
    const { username, refreshToken } = sessionManager.credentials;
    const { apiUrl: instanceUrl } = ConfigHolder;
    if (!username || !refreshToken || !instanceUrl) return WearOsErrorType.unknown;
    return repository.synchronizeData(new WearOsDataModel({ username, refreshToken, instanceUrl }));
  }
}
