import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

const textFile = /\/assets\/lang\/\w+\.json$/;

/** Texts travel as data: a phone reads them faster than a program that holds them. */
export const textsAsData = (): Plugin => ({
  name: 'texts-as-data',
  apply: 'build',
  enforce: 'pre',
  load(id) {
    if (!textFile.test(id)) return;
    const source = JSON.stringify(JSON.parse(readFileSync(id, 'utf8')));
    const file = this.emitFile({ type: 'asset', name: 'texts.json', source });
    const code = `const texts = await (await fetch(import.meta.ROLLUP_FILE_URL_${file})).json();
export default texts;
export const { notifications } = texts;`;
    return { code, moduleType: 'js' };
  },
});
