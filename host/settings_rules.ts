import { validateStrict } from 'compare-versions';
import { firebaseKeys, type HostSettings, type RemoteConfig } from './settings.ts';

/** Throws what is wrong with a value. The name says where that stands. */
type Rule = (value: unknown, name: string) => void;
type Rules<T> = Record<keyof T, Rule>;

const isText = (value: unknown): value is string => typeof value === 'string';
const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const mustBe =
  (expected: string, fits: (value: unknown) => boolean): Rule =>
  (value, name) => {
    if (fits(value)) return;
    throw new Error(`${name} must be ${expected}${isText(value) ? `, not "${value}"` : ''}`);
  };

/** A text of a certain form. */
const like = (expected: string, fits: (text: string) => boolean) =>
  mustBe(expected, (value) => isText(value) && fits(value));

const listOf =
  (rule: Rule, least = 0): Rule =>
  (value, name) => {
    if (!Array.isArray(value)) throw new Error(`${name} must be a list`);
    if (value.length < least) throw new Error(`${name} must not be empty`);
    for (const [index, entry] of value.entries()) rule(entry, `entry ${index + 1} of ${name}`);
  };

const optional =
  (rule: Rule): Rule =>
  (value, name) =>
    value == null || rule(value, name);

/** An object that has these keys, and may have others. */
const having =
  (rules: Record<string, Rule>): Rule =>
  (value, name) => {
    if (!isObject(value)) throw new Error(`${name} must be an object`);
    for (const [key, rule] of Object.entries(rules)) rule(value[key], `"${key}" in ${name}`);
  };

/** An object that can have these keys, and no others: one that is mistyped would have no effect. */
const choosingFrom =
  <T>(rules: Rules<T>): Rule =>
  (value, name) => {
    if (!isObject(value)) throw new Error(`${name} must be an object`);
    for (const key of Object.keys(value)) {
      if (Object.hasOwn(rules, key)) rules[key as keyof T](value[key], `"${key}" in ${name}`);
      else throw new Error(`"${key}" in ${name} is unknown; there can be ${Object.keys(rules).join(', ')}`);
    }
  };

const text = mustBe('a text', isText);
const filledText = like("a text that isn't empty", (value) => value.trim() !== '');
const wholeNumber = mustBe('a whole number', Number.isInteger);
const address = like(
  'an address that begins with "https://" (or "http://")',
  (value) => /^https?:\/\/\S+$/.test(value) && URL.canParse(value),
);
/** One to which paths are added. */
const baseAddress: Rule = (value, name) => {
  address(value, name);
  like('an address without "?" and "#"', (written) => !/[?#]/.test(written))(value, name);
};
const version = like('a version like "1.0.0"', validateStrict);
const fingerprint = like('a SHA-256 fingerprint: 64 hexadecimal digits, with or without colons', (value) =>
  /^[\da-f]{64}$/i.test(value.replace(/[:\s]/g, '')),
);

const lengths: Rule = (value, name) => {
  if (!isObject(value)) throw new Error(`${name} must be an object`);
  const lines = mustBe('a whole number of lines', (each) => Number.isInteger(each) && Number(each) >= -1);
  for (const [key, length] of Object.entries(value)) {
    if (!/^automatic(\||$)/.test(key)) throw new Error(`"${key}" in ${name} must begin with "automatic"`);
    lines(length, `"${key}" in ${name}`);
  }
};

/** What browsers take: one that they can't read makes them refuse the whole list, and with it every call. */
function isIceAddress(value: string): boolean {
  const [, scheme, server = '', transport] =
    /^(stun|turns?):([^\s/\\?#@]+?)(\?transport=(?:udp|tcp))?$/.exec(value) ?? [];
  if (scheme === 'stun' && transport) return false;
  return !/:0*$/.test(server) && URL.canParse(`http://${server}`);
}

const iceServer: Rule = (value, name) => {
  const example = 'an address like "turn:turn.example:3478" or "stun:stun.example:3478"';
  const fields = {
    urls: listOf(like(example, isIceAddress), 1),
    username: optional(text),
    credential: optional(text),
  };
  having(fields)(value, name);
  const { urls, username, credential } = Object(value);
  if ((username && credential) || urls.every((url: string) => url.startsWith('stun:'))) return;
  throw new Error(`${name} needs a "username" and a "credential": only a "stun:" address does without`);
};

const tiles = optional(
  like(
    'an address that begins with "https://" and has {z}, {x} and {y}',
    (value) => /^https:\/\//.test(value) && ['{z}', '{x}', '{y}'].every((part) => value.includes(part)),
  ),
);
const mapTiles: Rule = (value, name) => {
  having({ normal: tiles, satellite: tiles, attribution: optional(text) })(value, name);
  const { normal, satellite } = Object(value);
  if (!normal && !satellite) throw new Error(`${name} needs "normal", "satellite" or both`);
};

const remoteConfig = choosingFrom<RemoteConfig>({
  instances: listOf(having({ name: filledText, url: baseAddress, logo: optional(address) })),
  allowedSHAFingerprints: listOf(fingerprint),
  reportErrorLength: lengths,
  minAppVersion: choosingFrom({
    minAppVersionRequired: version,
    appVersionRecommended: version,
    urlAndroid: text,
    urlIOS: text,
  }),
  iceServers: listOf(iceServer),
  privacyPolicy: having({ pt: address, other: address }),
  firebase: having(Object.fromEntries(firebaseKeys.map((key) => [key, filledText]))),
  gamificationBaseUrl: baseAddress,
  foodDatabase: having({ url: baseAddress, userId: filledText }),
  mapTiles,
});

/** What the settings can be: whatever would have no effect, or another one than was meant, is refused. */
export const settingsRule = choosingFrom<HostSettings>({
  port: wholeNumber,
  address: text,
  folder: text,
  remoteConfig: (value) => remoteConfig(value, 'remoteConfig'),
  webViewName: like('a plain name like "pages"', (value) => /^[a-z\d-]+$/.test(value)),
  origins: listOf(address),
  pagesMayNameProxy: mustBe('true or false', (value) => typeof value === 'boolean'),
  proxies: listOf(like('a text like "name:port"', (value) => /^[^\s/@]+:\d+$/.test(value))),
  authorities: listOf(text),
});
