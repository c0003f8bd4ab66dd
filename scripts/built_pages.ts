import { spawnSync } from 'node:child_process';
import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const sources = [
  'src',
  'assets',
  'public',
  'simulator',
  'scripts',
  '.env.demo',
  'package-lock.json',
  'tsconfig.json',
  'vite.config.ts',
];

/** The latest change within; a folder changes when something in it appears or goes. */
function changedAt(path: string): number {
  const status = statSync(path);
  if (!status.isDirectory()) return status.mtimeMs;
  return Math.max(status.mtimeMs, ...readdirSync(path).map((name) => changedAt(join(path, name))));
}

function isCurrent(page: string): boolean {
  const pages = readdirSync(root).filter((name) => name.endsWith('.html'));
  const built = statSync(page, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  return [...sources, ...pages].every((source) => changedAt(join(root, source)) < built);
}

/** Builds the application with the phones on the desk, or in the mode "production" as people get it. */
export function buildPages(folder: string, mode = 'demo') {
  const vite = join(root, 'node_modules', 'vite', 'bin', 'vite.js');
  const build = ['build', '--mode', mode, '--outDir', folder, '--emptyOutDir', '--logLevel', 'error'];
  // A process of its own: a test run has settings that must not reach the application.
  const { NODE_ENV, ...env } = process.env;
  const { status } = spawnSync(process.execPath, [vite, ...build, '--bypass-lock'], {
    cwd: root,
    env,
    stdio: 'inherit',
  });
  if (status !== 0) throw new Error('The application could not be built.');
}

/** The folder with the built pages, built anew if something has changed. Tests name one of their own. */
export function builtPages(): string {
  if (process.env.BUILT_PAGES) return process.env.BUILT_PAGES;
  const folder = join(root, 'dist', 'demo');
  if (!isCurrent(join(folder, 'simulator.html'))) {
    console.log('Building the application …');
    buildPages(folder);
  }
  return folder;
}
