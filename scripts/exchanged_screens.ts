import type { Plugin } from 'vite';

const screenFile = /\/src\/.+\.screen\.tsx$/;
/** What is neither a component nor the `page` of a screen. */
const otherExport = /^export (async )?(const|let|function) (?!page\b)[a-z_]/m;

/**
 * React takes an edited screen as a refreshed component if all that its file exports looks like one. The route table
 * keeps the file that it loaded first, whose `page` follows the newest.
 */
const exchangedPage = `
Object.defineProperty(page, 'name', { value: 'Page' });
import.meta.hot.data.renewPage?.(page);
import.meta.hot.data.renewPage ??= (newest) => { page = newest; };
`;

/**
 * While an application is edited that runs on a simulated phone: a changed component takes the place of the old one
 * under the eyes of the person who is signed in. Everything else may hold some of their state, so that the phone
 * loads anew.
 */
export const exchangedScreens = (): Plugin => ({
  name: 'exchanged-screens',
  enforce: 'pre',
  transform(code, id) {
    if (!screenFile.test(id) || !code.includes('export const page = ')) return;
    return { code: code.replace('export const page = ', 'export let page = ') + exchangedPage, map: null };
  },
  async hotUpdate({ file, modules, read, server }) {
    const isPartOfApplication = /\/(src|assets)\//.test(file) && modules.some(({ type }) => type === 'js');
    if (!isPartOfApplication || (file.endsWith('.tsx') && !otherExport.test(await read()))) return;
    server.environments.client.hot.send({ type: 'full-reload', path: '/simulated.html' });
    return [];
  },
});
