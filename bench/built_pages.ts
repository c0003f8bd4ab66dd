/*
 * Fills one folder with two builds, the application's pages first and the bench's own after them,
 * so the second must leave standing what it finds there.
 */
import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { buildPages } from '../scripts/built_pages.ts';

/**
 * Counted from this module, so the working directory does not matter.
 */
const at = (path: string) => fileURLToPath(new URL(path, import.meta.url));

/** The application, and beside it the pages that only serve to measure it. */
export async function buildBenchPages(folder: string, mode: 'production' | 'demo') {
  buildPages(folder, mode);
  await build({
    configFile: false,
    logLevel: 'error',
    root: at('pages'),
    publicDir: false,
    resolve: { alias: { '@': at('../src'), '@assets': at('../assets') } },
    build: {
      outDir: folder,
      emptyOutDir: false,
      target: 'es2023',
      rolldownOptions: { input: [at('pages/empty.html'), at('pages/waiting_readings.html')] },
    },
  });
}
