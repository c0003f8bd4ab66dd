/** Measures what the application costs to start and to use, and prints it in one table. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { printTable } from './figure.ts';
import { installingFigures } from './installing.ts';
import { longListFigures } from './long_lists.ts';
import { measuringFigures } from './measuring.ts';
import { startUpFigures } from './start_up.ts';
import { storingFigures } from './storing.ts';
import { warmStartFigures } from './warm_start.ts';

const folder = mkdtempSync(join(tmpdir(), 'bench-'));
try {
  const figures = [
    ...(await startUpFigures(join(folder, 'application'))),
    ...(await installingFigures(join(folder, 'application'))),
    ...(await storingFigures(join(folder, 'application'))),
    ...(await measuringFigures(join(folder, 'demonstration'))),
    ...(await warmStartFigures()),
    ...(await longListFigures()),
  ];
  console.log();
  printTable(figures);
} finally {
  rmSync(folder, { recursive: true, force: true });
}
