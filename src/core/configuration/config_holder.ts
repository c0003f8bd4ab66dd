import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';
import { type InstancesModel, MinAppVersionModel, type ReportErrorLengthModel } from './server_config.model';
import { serverConfigRepository } from './server_config.repository';

export enum Flavor {
  qa = 'qa',
  prod = 'prod',
}

const flavorFromString = (text: string): Flavor => {
  if (text !== Flavor.qa && text !== Flavor.prod) throw new Error(`Unauthorized flavor: ${text}`);
  return text;
};

export interface ConfigModel {
  readonly flavor?: Flavor;
  /** Base address of the chosen server instance; empty while none is chosen. */
  readonly apiUrl: string;
  readonly appVersion: string;
  readonly packageName: string;
  readonly buildNumber: string;
  readonly timeZone: string;
  readonly instances: readonly InstancesModel[];
  readonly errorReportLength: readonly ReportErrorLengthModel[];
  readonly minAppVersion: MinAppVersionModel;
  /** The device's major Android release. */
  readonly releaseVersion: number;
}

const defaults: ConfigModel = {
  apiUrl: '',
  appVersion: '0.0.0',
  packageName: '',
  buildNumber: '',
  timeZone: '',
  instances: [],
  errorReportLength: [],
  minAppVersion: new MinAppVersionModel({
    minAppVersionRequired: '0.0.0',
    appVersionRecommended: '0.0.0',
    urlAndroid: 'urlAndroid',
    urlIOS: 'urlIos',
  }),
  releaseVersion: 0,
};

export const selectedInstanceUrlKey = 'selectedInstanceUrlKey';
const selectedTimeZoneKey = 'selectedTimeZone';
const utcOffsetKey = 'utcOffset';
const clockChangedAtKey = 'clockChangedAt';
/** They are the phone's, whoever uses it. */
export const clockKeys = [selectedTimeZoneKey, utcOffsetKey, clockChangedAtKey];

/** Holds the configuration in force and replaces it as a whole on every change. */
class ConfigurationHolder {
  currentConfig = defaults;

  get apiUrl() {
    return this.currentConfig.apiUrl;
  }
  /** Another context of the application may have chosen another server since the preferences were read. */
  get isApiUrlChosen() {
    return platform.preferences.get<string>(selectedInstanceUrlKey) === this.apiUrl;
  }
  get appVersion() {
    return this.currentConfig.appVersion;
  }
  get appMinVersion() {
    return this.currentConfig.minAppVersion;
  }
  get buildNumber() {
    return this.currentConfig.buildNumber;
  }
  get packageName() {
    return this.currentConfig.packageName;
  }
  get releaseVersion() {
    return this.currentConfig.releaseVersion;
  }
  /** Before Android 12, whoever looked for devices could find out where the phone is. Others tell no release. */
  get areDevicesFoundByLocation() {
    return this.releaseVersion > 0 && this.releaseVersion < 12;
  }
  get timeZone() {
    return this.currentConfig.timeZone;
  }
  get flavor(): Flavor {
    if (!this.currentConfig.flavor) throw new Error('The build flavour is not known');
    return this.currentConfig.flavor;
  }

  /** The configured instance whose address is in force. */
  get instance(): InstancesModel | undefined {
    return this.currentConfig.instances.find(({ url }) => url === this.apiUrl);
  }

  /** Never fails: what can't be read is logged, and the defaults stay in its place. */
  async initialize() {
    try {
      const operatorsSettings = await this.readOperatorsSettings();
      const { build } = platform;
      const flavor = await build.getFlavor();
      const buildNumber = await build.getBuildNumber();
      const appVersion = await build.getVersion();
      const packageName = await build.getPackageName();
      await this.followTimeZone();
      await this.setReleaseVersion();
      this.change({
        flavor: flavorFromString(flavor),
        apiUrl: platform.preferences.get<string>(selectedInstanceUrlKey) ?? '',
        ...{ appVersion, packageName, buildNumber, ...operatorsSettings },
      });
    } catch (error) {
      await Utils.logError(error);
    }
  }

  /** A first start may not have reached the host, and offers what the build has in its place. */
  async renewOperatorsSettings() {
    this.change(await this.readOperatorsSettings());
  }

  private async readOperatorsSettings() {
    const [instances, errorReportLength, minAppVersion] = await Promise.all([
      serverConfigRepository.getInstances(),
      serverConfigRepository.getReportErrorLength(),
      serverConfigRepository.getMinAppVersion(),
    ]);
    return { instances, errorReportLength, minAppVersion };
  }

  /** Selects a server instance by its name or address; fails when no instance has it. */
  async updateApiUrl(nameOrUrl: string, { withVerification = true } = {}) {
    const found = this.currentConfig.instances.find(
      ({ name, url }) => name === nameOrUrl || url === nameOrUrl,
    );
    if (withVerification && !found) throw new Error(`No server instance matches "${nameOrUrl}"`);
    const apiUrl = withVerification ? found!.url : nameOrUrl;
    this.change({ apiUrl });
    await this.store(selectedInstanceUrlKey, apiUrl);
  }

  /** People travel while the application is open: what they measure there must not count as measured at home. */
  async followTimeZone() {
    await this.followClock();
    const timeZone = await platform.build.getTimeZone();
    if (timeZone !== this.timeZone) await this.setTimeZone(timeZone, { storeInLocal: true });
  }

  /**
   * Whether the phone shows another hour since then: after a journey, or because summer time began or ended. What was
   * measured before carries the earlier hour, and can pass for newer or older than it is.
   */
  hasClockChangedWithin(hours: number) {
    const changedAt = platform.preferences.get<number>(clockChangedAtKey);
    return changedAt !== undefined && Date.now() - changedAt < hours * 3_600_000;
  }

  private async followClock() {
    const offset = new Date().getTimezoneOffset();
    const earlier = platform.preferences.get<number>(utcOffsetKey);
    if (offset === earlier) return;
    const isChange = earlier !== undefined;
    await Promise.all([
      isChange && this.store(clockChangedAtKey, Date.now()),
      this.store(utcOffsetKey, offset),
    ]);
  }

  async setTimeZone(timeZone: string, { storeInLocal = false } = {}) {
    this.change({ timeZone });
    if (storeInLocal) await this.store(selectedTimeZoneKey, timeZone);
  }

  /** Stays as it is on a device that doesn't tell its release. */
  async setReleaseVersion() {
    const { 'version.release': release } = await platform.build.getDeviceInformation();
    if (!release) return;
    const [major] = String(release).split('.');
    if (!/^\d+$/.test(major)) throw new Error(`"${release}" is not a release number`);
    this.change({ releaseVersion: Number(major) });
  }

  /** What a phone without any room can't store holds until the application ends. */
  private store(key: string, value: string | number) {
    return platform.preferences.set(key, value).catch(Utils.logFailure);
  }

  private change(changes: Partial<ConfigModel>) {
    this.currentConfig = { ...this.currentConfig, ...changes };
  }
}

export const ConfigHolder = new ConfigurationHolder();
