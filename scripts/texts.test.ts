import { expect, test } from 'vitest';
import { flatten, languages, readTexts } from './text_files.ts';

const english = flatten(readTexts('en'));

// English keys are checked against the code by the types.
test.each(languages.filter((language) => language !== 'en'))(
  '%s has every text that English has',
  (language) => {
    const texts = flatten(readTexts(language));
    expect(Object.keys(texts).sort()).toEqual(Object.keys(english).sort());
    expect(Object.values(texts).every((text) => text.trim() !== '')).toBe(true);
  },
);
