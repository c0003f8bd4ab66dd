import type { Plugin } from 'vite';
import { choosingFrom, filledText, like, listOf, type Rule, text } from '../host/rules.ts';
import { instances } from '../host/settings_rules.ts';

const json =
  (rule: Rule): Rule =>
  (value, name) => {
    let written: unknown;
    try {
      written = JSON.parse(String(value));
    } catch (cause) {
      throw new Error(`${name} must be JSON, not '${value}'`, { cause });
    }
    rule(written, name);
  };

const settings = choosingFrom({
  VITE_FLAVOR: like('"qa" or "prod"', (value) => ['qa', 'prod'].includes(value)),
  VITE_BUILD_NUMBER: filledText,
  VITE_CAPTCHA_CHANNEL: filledText,
  VITE_BAND_PAIRING_KEY: like('32 hexadecimal digits', (value) => /^[\da-f]{32}$/i.test(value)),
  VITE_TARNELO_PATHS: json(listOf(text)),
  VITE_INSTANCES: json(instances),
});

/** Refuses a mistyped setting, which would otherwise show on the phones only, and there as a white page. */
export const buildSettings = (): Plugin => ({
  name: 'build-settings',
  apply: 'build',
  configResolved({ env }) {
    const own = Object.entries(env).filter(([name]) => name.startsWith('VITE_'));
    settings(Object.fromEntries(own), 'the environment');
  },
});
