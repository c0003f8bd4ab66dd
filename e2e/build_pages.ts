import { builtPages } from '../scripts/built_pages.ts';

/** Builds once before all journeys: they run side by side, each in a process of its own. */
export function setup() {
  process.env.BUILT_PAGES = builtPages();
}
