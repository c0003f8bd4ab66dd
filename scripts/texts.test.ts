import { expect, test } from 'vitest';
import { flatten, languages, mayBeEmpty, readTexts } from './text_files.ts';

const english = flatten(readTexts('en'));

// English keys are checked against the code by the types.
test.each(languages.filter((language) => language !== 'en'))(
  '%s has every text that English has',
  (language) => {
    const texts = flatten(readTexts(language));
    expect(Object.keys(texts).sort()).toEqual(Object.keys(english).sort());
    const empty = Object.keys(texts).filter((key) => texts[key].trim() === '');
    expect(empty.filter((key) => !mayBeEmpty(key))).toEqual([]);
  },
);
