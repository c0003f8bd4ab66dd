/** Measures what the application costs to start and to use, and prints each figure as soon as it is there. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildBenchPages } from './built_pages.ts';
import { describe, type Figure } from './figure.ts';
import { installingFigures } from './installing.ts';
import { longListFigures } from './long_lists.ts';
import { measuringFigures } from './measuring.ts';
import { startUpFigures } from './start_up.ts';
import { storingFigures } from './storing.ts';
import { warmStartFigures } from './warm_start.ts';

/**
 * A part gets the folder of its mode's pages and may ignore it, as the demo parts do.
 */
type Part = (folder: string) => AsyncGenerator<Figure>;

/** Some measure the application as people get it, the others on the simulated phones. */
const parts: Record<'production' | 'demo', Record<string, Part>> = {
  production: { start_up: startUpFigures, installing: installingFigures, storing: storingFigures },
  demo: { measuring: measuringFigures, warm_start: warmStartFigures, long_lists: longListFigures },
};
const names = Object.values(parts).flatMap(Object.keys);

async function measure(chosen: readonly string[]) {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'));
  try {
    for (const mode of ['production', 'demo'] as const) {
      const wanted = Object.entries(parts[mode]).filter(([name]) => chosen.includes(name));
      if (wanted.length === 0) continue;
      const pages = join(folder, mode);
      console.log('Building the application …');
      await buildBenchPages(pages, mode);
      // The demo parts take no folder, so the path is left in the environment before the first of
      // them runs.
      if (mode === 'demo') process.env.BUILT_PAGES = pages;
      for (const [name, figures] of wanted) {
        console.log(`\n${name}`);
        // The generator goes on measuring only when the figure before has been printed.
        for await (const figure of figures(pages)) console.log(`  ${describe(figure)}`);
      }
    }
  } finally {
    // Also when a part throws, so that no built pages stay behind.
    rmSync(folder, { recursive: true, force: true });
  }
}

const chosen = process.argv.slice(2);
// An empty list passes this test too, and then all parts are measured; one unknown name is enough
// to measure nothing.
if (chosen.every((name) => names.includes(name))) {
  await measure(chosen.length > 0 ? chosen : names);
} else {
  console.log(`npm run bench measures everything, npm run bench -- ${names[0]} one part of these:\n`);
  console.log(names.join('\n'));
  // The word --help is no part, so it ends up here as well, but counts as success.
  process.exitCode = chosen.includes('--help') ? 0 : 1;
}
