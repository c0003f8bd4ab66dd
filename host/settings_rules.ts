import { validateStrict } from 'compare-versions';
import {
  choosingFrom,
  filledText,
  having,
  isObject,
  like,
  listOf,
  mustBe,
  optional,
  type Rule,
  text,
} from './rules.ts';
import { firebaseKeys, type HostSettings, type RemoteConfig } from './settings.ts';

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

export const instances = listOf(having({ name: filledText, url: baseAddress, logo: optional(address) }));

const remoteConfig = choosingFrom<RemoteConfig>({
  instances,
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
