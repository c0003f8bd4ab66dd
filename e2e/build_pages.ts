import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildPages } from '../scripts/built_pages.ts';

/** Builds once before all journeys, which run side by side, whatever else is built meanwhile. */
export default function setup() {
  const folder = mkdtempSync(join(tmpdir(), 'pages-'));
  const remove = () => rmSync(folder, { recursive: true, force: true });
  try {
    buildPages(folder);
  } catch (error) {
    remove();
    throw error;
  }
  process.env.BUILT_PAGES = folder;
  return remove;
}
