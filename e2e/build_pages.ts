import { builtPages } from '../scripts/built_pages.ts';

/** Once before all journeys, which run side by side. */
export const setup = () => void builtPages();
