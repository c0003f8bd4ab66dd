import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

const textFile = /\/assets\/lang\/\w+\.json$/;

/**
 * Texts travel as data: a phone reads them faster than a program that holds them. A program that has failed once fails
 * for good, so this one asks again for half a minute before it does.
 */
export const textsAsData = (): Plugin => ({
  name: 'texts-as-data',
  apply: 'build',
  enforce: 'pre',
  load(id) {
    if (!textFile.test(id)) return;
    const source = JSON.stringify(JSON.parse(readFileSync(id, 'utf8')));
    const file = this.emitFile({ type: 'asset', name: 'texts.json', source });
    const code = `let texts;
for (let pauseMs = 250; !texts; pauseMs *= 2) {
  texts = await fetch(import.meta.ROLLUP_FILE_URL_${file}).then((answer) => answer.json()).catch((failure) => {
    if (pauseMs > 16_000) throw failure;
  });
  if (!texts) await new Promise((resolve) => setTimeout(resolve, pauseMs));
}
export default texts;
export const { notifications } = texts;`;
    return { code, moduleType: 'js' };
  },
});
