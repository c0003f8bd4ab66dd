/*
 * Checks, with the real text files of each language, which form of a text stands beside a number.
 */
import { expect, test } from 'vitest';
import { appLocalizations } from './app_localizations';
import { type LanguageCode, supportedLanguages } from './supported_languages';
import { translator } from './translator';

// For 1000000 Intl.PluralRules answers "many" in Portuguese and Italian, which counted has to turn
// into the other form: "anos", "anni".
test.each<[LanguageCode, string[]]>([
  ['en', ['0 years', '1 year', '2 years', '1000000 years']],
  ['pt', ['0 anos', '1 ano', '2 anos', '1000000 anos']],
  ['it', ['0 anni', '1 anno', '2 anni', '1000000 anni']],
  ['nl', ['0 jaar', '1 jaar', '2 jaar', '1000000 jaar']],
])('in %s, what is counted has the form that its number asks for', async (language, expected) => {
  await translator.setNewLanguage(supportedLanguages[language]);
  const counted = [0, 1, 2, 1_000_000].map(
    (count) => `${count} ${appLocalizations.counted('profileScreen.years', count)}`,
  );
  expect(counted).toEqual(expected);
});
