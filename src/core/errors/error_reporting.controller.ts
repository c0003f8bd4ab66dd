import { ErrorReport, SharedPreferencesModel } from '@/models/error_report.model';
import { platform } from '@/platform/platform';
import { miscellaneousRepository } from '@/repositories/miscellaneous.repository';
import * as Utils from '@/utils/utils';
import { ConfigHolder } from '../configuration/config_holder';
import { deviceInformationService } from '../device_information/device_information_service';
import { BaseController, ViewState } from '../domain/base_controller';
import { sessionManager } from '../session/session_manager';
import { excerptOfLength, excerptSince } from './log_excerpt';

const minimumIntervalMs = 300_000;
/** How long ago each of the offered times is: now, half an hour, one, two, four and eight hours, one and two days. */
const hoursAgo = [0, 0.5, 1, 2, 4, 8, 24, 48];

interface ErrorOptions {
  stackTrace?: string;
  /** The person didn't ask for the report. */
  isSilent?: boolean;
}

/** How many lines of the log an automatic report carries: the operator can set it for one person or one server. */
function automaticLength(): number | undefined {
  const instance = ConfigHolder.instance?.name ?? '';
  const username = sessionManager.credentials.username ?? '';
  const names = [`automatic|${instance}|${username}`, `automatic|${instance}`, 'automatic'];
  const { errorReportLength } = ConfigHolder.currentConfig;
  return names
    .map((wanted) => errorReportLength.find(({ name }) => name === wanted)?.value)
    .find((value) => value !== undefined && value !== -1);
}

/** Prepares one report and sends it. The view state says how it went. */
export class ErrorReportingController extends BaseController {
  comment = '';
  /** When the problem happened. */
  reportErrorDate = new Date();
  /** The position of the time that the person has chosen, among those of `Utils.getOptionTimeList`. */
  selectedTimeOption = 0;
  private readonly stackTrace: string | undefined;
  private readonly isSilent: boolean;

  constructor(
    private readonly error: unknown = null,
    { stackTrace, isSilent = false }: ErrorOptions = {},
  ) {
    super();
    this.stackTrace = stackTrace;
    this.isSilent = isSilent;
  }

  setReportErrorDate(timeOption: number) {
    this.selectedTimeOption = timeOption;
    this.reportErrorDate = new Date(Date.now() - hoursAgo[timeOption] * 3_600_000);
    this.notifyListeners();
  }

  /** What the application reports by itself is left out when the last report has just been sent. */
  async sendReport({ isAutomatic = false } = {}) {
    const now = new Date();
    const lastReport = new Date(sessionManager.lastReportDate).getTime();
    const isAskedFor = !isAutomatic && !this.isSilent;
    // A report of the future was sent before the clock was set back.
    if (!isAskedFor && Math.abs(now.getTime() - lastReport) < minimumIntervalMs) return;
    this.setState(ViewState.busy);
    try {
      const report = await this.build(now, isAutomatic);
      const isSent = await miscellaneousRepository.sendErrorReport(report);
      if (isSent) await sessionManager.setLastReportDate(Utils.logStamp(now));
      this.setState(isSent ? ViewState.idle : ViewState.error);
    } catch (failure) {
      const stackTrace = failure instanceof Error ? failure.stack : undefined;
      void Utils.logError(`EXCEPTION [ErrorReportingController, sendReport] => ${failure}`, stackTrace);
      this.setState(ViewState.error);
    }
  }

  private async build(now: Date, isAutomatic: boolean) {
    const device = await deviceInformationService.getDeviceData();
    const deviceText = (key: string) => String(device[key] ?? '');
    const log = platform.logFile.readBack();
    const errorTime = Utils.logStamp(this.reportErrorDate);
    return new ErrorReport({
      availableMemSize: 0,
      buildType: 'release',
      username: sessionManager.credentials.username ?? '',
      userEmail: '',
      androidVersion: deviceText('version.release'),
      stackTrace: this.stackTrace ?? 'null',
      reportId: crypto.randomUUID(),
      manufacturer: deviceText('manufacturer'),
      userComment: `Error occur at ${errorTime}; Comment: ${this.comment}`,
      appVersionCode: ConfigHolder.buildNumber,
      isSilent: this.isSilent,
      appVersionName: ConfigHolder.appVersion,
      userCrashDate: Utils.logStamp(now),
      phoneModel: deviceText('model'),
      exception: String(this.error),
      sharedPreferences: await this.settings(),
      applicationLog: isAutomatic
        ? await excerptOfLength(log, automaticLength())
        : await excerptSince(log, this.reportErrorDate),
    });
  }

  private async settings() {
    return new SharedPreferencesModel({
      pinEnabled: sessionManager.pinEnabled,
      biometricsEnabled: sessionManager.biometricsEnabled,
      patternEnabled: sessionManager.patternEnabled,
      firstTimeLogin: sessionManager.firstTimeLogin,
      takeMeasurements: sessionManager.takeMeasurements,
      remindOfMedication: sessionManager.remindOfMedication,
      scheduleAppointments: sessionManager.scheduleAppointments,
      passiveModeActive: await sessionManager.passiveModeActive(),
    });
  }
}
