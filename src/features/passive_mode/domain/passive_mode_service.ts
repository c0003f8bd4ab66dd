import { ConfigHolder } from '@/core/configuration/config_holder';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import type { BaseController } from '@/core/domain/base_controller';
import { ErrorReportingController } from '@/core/errors/error_reporting.controller';
import { getIt } from '@/core/injection/get_it';
import { SupportedLanguages } from '@/core/localization/supported_languages';
import type { TextKey } from '@/core/localization/text_key';
import { translator } from '@/core/localization/translator';
import { BackgroundServiceRepository } from '@/core/passive/background_service.repository';
import { PassiveModeHelper } from '@/core/passive/passive_mode_helper';
import { sessionManager } from '@/core/session/session_manager';
import type { ServiceInstance } from '@/platform/background_service/background_service';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { pause } from '@/utils/waiting';
import { ServiceSession } from '../data/service_session';
import { BatteryPassiveModeHelper } from './battery_passive_mode.helper';
import { ConnectivityPassiveModeHelper } from './connectivity_passive_mode.helper';
import { MeasurementPassiveModeHelper } from './measurement_passive_mode.helper';
import { passiveModeNotices } from './notification_service_helper';

const checkEveryMs = 5000;
/** Within this time a request to stop has arrived. */
const stopRequestMs = 1000;

/**
 * Passive mode: reads devices and sends what they have measured while the application is not on screen. It shares nothing
 * in memory with the application, and ends by itself once it is no longer wanted.
 */
export class PassiveModeService {
  private readonly session = new ServiceSession(() => void this.endRefused());
  private collectors: readonly BaseController[] = [];
  private timer: ReturnType<typeof setInterval> | undefined;
  private isPrepared = false;
  private isStopped = false;

  constructor(private readonly instance: ServiceInstance) {}

  async start() {
    void Utils.log('Passive Mode starting...');
    this.instance.stopRequests.listen(() => this.stop('it received a stopService event'));
    const check = () => void this._handleRunningCheck().catch(Utils.logFailure);
    this.timer = setInterval(check, checkEveryMs);
    platform.windows.sessionChanges.listen(check);
    try {
      await this.prepare();
      if (!(await this._handleRunningCheck())) return;
    } catch (error) {
      Utils.logFailure(error);
      return this.stop('it could not be prepared');
    }
    await PassiveModeHelper.takeBackEnd().catch(Utils.logFailure);
    await this.collect();
    void Utils.log('Passive Mode started successfully');
  }

  /** Puts in place what the application, too, has before it does anything. */
  private async prepare() {
    await ConfigHolder.initialize();
    if (!ConfigHolder.apiUrl) throw new Error('No server instance is chosen');
    connectivityManager.init();
    await sessionManager.init();
    this.session.takeOver();
    const language = platform.preferences.get<string>('languageCodeKey');
    await translator.init(SupportedLanguages.stringToLocale(language));
    this.isPrepared = true;
    await this.session.loadPreferences();
  }

  /** One that can't start doesn't keep the others from their work. */
  private async collect() {
    const collectors = [
      new ConnectivityPassiveModeHelper(),
      new BatteryPassiveModeHelper(),
      new MeasurementPassiveModeHelper({
        loadPreferences: () => this.session.loadPreferences(),
        onSent: (readings) => this.instance.tellReadingsSent(readings),
      }),
    ];
    this.collectors = collectors;
    await Promise.all(collectors.map((collector) => collector.start().catch(reportError)));
  }

  /** Ends the service once its person doesn't want it any more or has signed out, or the phone forbids it. */
  private async _handleRunningCheck(): Promise<boolean> {
    const { preferences } = platform;
    await preferences.reload();
    const isWanted = preferences.get<boolean>('passiveModeKey') ?? false;
    const isLoggedIn = preferences.get<boolean>('loginStateKey') ?? false;
    const isAllowed = await getIt(BackgroundServiceRepository).checkBackGroundPermissions();
    const isTheirs = !this.isPrepared || (await this.session.follow());
    const isMeant = isWanted && isLoggedIn && isTheirs;
    const isUnwanted = !isWanted && isLoggedIn && isTheirs && this.collectors.length > 0;
    if (isMeant && isAllowed && !this.session.isPassiveModeSwitchedOff) return !this.isStopped;
    void Utils.log(
      `HandleRunningCheck NOT OK: passiveModeKey:${isWanted} loginStateKey:${isLoggedIn} hasPermissions:${isAllowed}`,
    );
    // Otherwise it is off already, or the wish of somebody else.
    if (isMeant) await preferences.set('passiveModeKey', false);
    // The application may have heard of it first. Whoever switches it off here ends the service before the pause is over.
    if (isUnwanted) await pause(stopRequestMs);
    if (this.isStopped) return false;
    if (isMeant && !isAllowed) await this.tellEnd('notifications.passiveMode.notAllowed');
    else if (isMeant || isUnwanted) await this.tellEnd('notifications.passiveMode.switchedOffElsewhere');
    this.stop('of _handleRunningCheck()');
    return false;
  }

  private async endRefused() {
    await this.tellEnd('loginScreen.sessionEnded');
    this.stop('the session was refused');
  }

  /** The application may stay closed for weeks: its person would go on measuring, and nobody would see it. */
  private tellEnd(reason: TextKey) {
    return passiveModeNotices.tellEnd(reason).catch(Utils.logFailure);
  }

  private stop(reason: string) {
    if (this.isStopped) return;
    this.isStopped = true;
    clearInterval(this.timer);
    for (const collector of this.collectors) collector.dispose();
    void Utils.log(`Passive Mode stopping because ${reason}`).finally(() => this.instance.stop());
  }
}

async function reportError(error: unknown) {
  Utils.logFailure(error);
  const stackTrace = error instanceof Error ? error.stack : undefined;
  await new ErrorReportingController(error, { stackTrace, isSilent: true }).sendReport();
}
