import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

export interface TextTree {
  [part: string]: string | TextTree;
}

export const languages = ['en', 'pt', 'it', 'nl'] as const;
export const textFolder = fileURLToPath(new URL('../assets/lang', import.meta.url));

/** Some languages put nothing between the day and the month: "7 marzo". */
export const mayBeEmpty = (key: string) => key === 'date.of';

export const readTexts = (language: string): TextTree =>
  JSON.parse(readFileSync(join(textFolder, `${language}.json`), 'utf8'));

/** Every text under its dotted key. */
export const flatten = (tree: TextTree, prefix = ''): Record<string, string> =>
  Object.fromEntries(
    Object.entries(tree).flatMap(([part, value]) =>
      typeof value === 'string'
        ? [[prefix + part, value]]
        : Object.entries(flatten(value, `${prefix}${part}.`)),
    ),
  );
