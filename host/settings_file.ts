import { readFile } from 'node:fs/promises';
import { dirname, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type CurrentSettings, firebaseKeys, type HostSettings } from './settings.ts';

const isText = (value: unknown): value is string => typeof value === 'string';
const isObject = (value: unknown) => typeof value === 'object' && value !== null && !Array.isArray(value);
const isListOf = (fits: (value: unknown) => boolean) => (value: unknown) =>
  Array.isArray(value) && value.every(fits);
const isAddress = (value: unknown) => isText(value) && /^https?:/.test(value) && URL.canParse(value);
const isInstance = (value: unknown) =>
  isObject(value) && isText(Object(value).name) && isAddress(Object(value).url);

const isIceServer = (value: unknown) => {
  const { urls, username, credential } = Object(value);
  return isListOf(isText)(urls) && isText(username) && isText(credential);
};

const isPolicy = (value: unknown) => isAddress(Object(value).pt) && isAddress(Object(value).other);

const isFoodDatabase = (value: unknown) => isAddress(Object(value).url) && isText(Object(value).userId);

const isMapTiles = (value: unknown) => {
  const { normal, satellite, attribution = '' } = Object(value);
  const given = [normal, satellite].filter((address) => address !== undefined);
  return isText(attribution) && given.length > 0 && given.every(isTileAddress);
};
const isTileAddress = (value: unknown) =>
  isText(value) && /^https:/.test(value) && ['{z}', '{x}', '{y}'].every((part) => value.includes(part));

const isFirebaseProject = (value: unknown) => firebaseKeys.every((key) => isText(Object(value)[key]));

type Rules<T> = Record<keyof T, [fits: (value: unknown) => boolean, expected: string]>;

const rules: Rules<HostSettings> = {
  port: [(value) => Number.isInteger(value), 'a whole number'],
  address: [isText, 'a text'],
  folder: [isText, 'a text'],
  remoteConfig: [isObject, 'an object'],
  webViewName: [(value) => isText(value) && /^[a-z\d-]+$/.test(value), 'a plain name like "pages"'],
  origins: [isListOf(isAddress), 'a list of http(s) addresses'],
  pagesMayNameProxy: [(value) => typeof value === 'boolean', 'true or false'],
  proxies: [isListOf((value) => isText(value) && /:\d+$/.test(value)), 'a list of texts like "name:port"'],
  authorities: [isListOf(isText), 'a list of files'],
};

const remoteRules: Rules<NonNullable<HostSettings['remoteConfig']>> = {
  instances: [isListOf(isInstance), 'a list of objects with "name" and "url"'],
  allowedSHAFingerprints: [isListOf(isText), 'a list of texts'],
  reportErrorLength: [isObject, 'an object'],
  minAppVersion: [isObject, 'an object'],
  iceServers: [isListOf(isIceServer), 'a list of objects with "urls" (a list), "username" and "credential"'],
  privacyPolicy: [isPolicy, 'an object with the addresses "pt" and "other"'],
  firebase: [isFirebaseProject, `an object with the texts ${firebaseKeys.join(', ')}`],
  gamificationBaseUrl: [isAddress, 'an http(s) address'],
  foodDatabase: [isFoodDatabase, 'an object with "url" and "userId"'],
  mapTiles: [
    isMapTiles,
    'an object with "normal", "satellite" or both: https addresses with {z}, {x} and {y}',
  ],
};

const builtApplication = fileURLToPath(new URL('../dist/app', import.meta.url));

/** Reads the settings from a JSON file, if there is one. `PORT` and `HOST_ADDRESS` go before it. */
export async function readSettings(file?: string, env = process.env): Promise<HostSettings> {
  const written: Partial<HostSettings> = file ? JSON.parse(await readFile(file, 'utf8')) : {};
  check('settings', written, rules);
  check('remoteConfig', written.remoteConfig ?? {}, remoteRules);
  const besideFile = (path: string) => resolve(dirname(file ?? ''), path);
  const settings = {
    ...written,
    port: env.PORT ? Number(env.PORT) : (written.port ?? 8080),
    address: env.HOST_ADDRESS || written.address,
    folder: written.folder ? besideFile(written.folder) : builtApplication,
    authorities: written.authorities?.map(besideFile),
  };
  if (!(settings.port >= 0 && settings.port <= 65_535)) throw new Error('The port must be from 0 to 65535');
  return settings;
}

function check(name: string, record: object, expected: Rules<Record<string, unknown>>): void {
  if (!isObject(record)) throw new Error(`${name} must be an object`);
  for (const [key, value] of Object.entries(record)) {
    const rule = expected[key];
    if (!rule) throw new Error(`${name} has no "${key}"; it can have ${Object.keys(expected).join(', ')}`);
    if (!rule[0](value)) throw new Error(`"${key}" in ${name} must be ${rule[1]}`);
  }
}

/** Reads the file again whenever it is asked. A file that is just being edited leaves the last good settings. */
export function followSettings(first: HostSettings, file?: string): CurrentSettings {
  let last = first;
  let reported = '';
  return async () => {
    try {
      last = await readSettings(file);
      reported = '';
    } catch (error) {
      const fault = String(error);
      if (fault !== reported) console.error(`The settings stay as they were. ${fault}`);
      reported = fault;
    }
    return last;
  };
}
