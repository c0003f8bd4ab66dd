import { compareVersions } from 'compare-versions';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { ReleaseNotesRepository } from '../data/release_notes.repository';

/** Tells people once what an update has brought. */
export class ReleaseNotesController extends BaseController {
  releaseNotes: string | null = null;

  /** Whether there are notes to show. The version counts as seen only when they have been. */
  async checkAppVersion(language: string): Promise<boolean> {
    const { lastAppVersionUsed } = sessionManager;
    const { appVersion } = ConfigHolder;
    if (lastAppVersionUsed && compareVersions(lastAppVersionUsed, appVersion) >= 0) return false;
    // Whoever begins with this version has nothing to compare it with.
    if (lastAppVersionUsed) {
      this.releaseNotes = await getIt(ReleaseNotesRepository).getReleaseNotes(appVersion, language);
    }
    if (this.releaseNotes) return true;
    await this.setLastAppVersion();
    return false;
  }

  async setLastAppVersion() {
    await sessionManager.setLastAppVersion(ConfigHolder.appVersion);
  }
}
