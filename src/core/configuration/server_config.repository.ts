import { integer, listOf, nested, text } from '@/models/record';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';
import { atMost } from '@/utils/waiting';
import { defaultInstances } from './default_instances';
import { InstancesModel, MinAppVersionModel, type ReportErrorLengthModel } from './server_config.model';

const limits = { timeoutMs: 10_000, minimumIntervalMs: 3_600_000 };
/** Who has values from an earlier fetch doesn't wait longer for new ones. */
const patienceMs = 1000;
const retryMs = 30_000;

const defaults: Record<string, string> = {
  instances: import.meta.env.VITE_INSTANCES ?? JSON.stringify(defaultInstances),
  allowedSHAFingerprints: '',
  reportErrorLength: '',
};

function parseReportLengths(json: string): ReportErrorLengthModel[] {
  if (json === '') throw new Error('ReportErrorLength is empty.');
  const lengths = Object.entries(JSON.parse(json) as object);
  if (lengths.length === 0) throw new Error('Error parsing ReportErrorLength.');
  return lengths.map(([name, value]) => ({ name, value: integer.read(value) }));
}

/** Reads the settings that the operator can change from afar. What can't be read is logged and counts as empty. */
export class ServerConfigRepository {
  private readonly parsed = new Map<string, { json: string; value: unknown }>();
  private fetching: Promise<void> | undefined;
  /** By the page's own clock, which nobody sets back. */
  private failedAt = Number.NEGATIVE_INFINITY;

  getInstances = () =>
    this.read('instances', (json) => listOf(nested(() => InstancesModel)).read(JSON.parse(json)), []);

  getReportErrorLength = () => this.read('reportErrorLength', parseReportLengths, []);

  getMinAppVersion = () =>
    this.read(
      'minAppVersion',
      (json) => MinAppVersionModel.fromJson(JSON.parse(json)),
      new MinAppVersionModel({}),
    );

  getAllowedSHAFingerprints = () =>
    this.read('allowedSHAFingerprints', (json) => (json ? listOf(text).read(JSON.parse(json)) : []), []);

  private async read<T>(key: string, parse: (json: string) => T, empty: T): Promise<T> {
    await this.refresh();
    const json = platform.remoteConfig.get(key) ?? defaults[key] ?? '';
    // Some values are asked for with every request: each text is read, and complained about, once.
    const known = this.parsed.get(key);
    if (known?.json === json) return known.value as T;
    const value = await this.parse(json, parse, empty);
    this.parsed.set(key, { json, value });
    return value;
  }

  private async parse<T>(json: string, parse: (json: string) => T, empty: T): Promise<T> {
    try {
      return parse(json);
    } catch (error) {
      await Utils.logError(error);
      return empty;
    }
  }

  /** One fetch for all values that are read at the start. */
  private refresh(): Promise<void> {
    if (performance.now() - this.failedAt < retryMs) return Promise.resolve();
    this.fetching ??= this.fetch().finally(() => {
      this.fetching = undefined;
    });
    if (platform.remoteConfig.get('instances') === undefined) return this.fetching;
    return atMost(patienceMs, this.fetching, undefined);
  }

  private async fetch() {
    try {
      await platform.remoteConfig.fetchAndActivate(limits);
    } catch (error) {
      this.failedAt = performance.now();
      await Utils.logError(error);
    }
  }
}

export const serverConfigRepository = new ServerConfigRepository();
