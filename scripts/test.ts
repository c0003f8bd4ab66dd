/** Checks types, lint and import rules, then builds and runs everything that is tested. */
import { spawnSync } from 'node:child_process';
import { rmSync } from 'node:fs';
import { chromiumPath } from './chromium.ts';

const run = (command: string, ...args: string[]) =>
  spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' }).status === 0;

function check(what: string, command: string, ...args: string[]) {
  console.log(`\n${what} …`);
  if (run(command, ...args)) return;
  console.error(`\n${what}: failed`);
  process.exit(1);
}

/** The tests draw and drive real pages. */
function installChromium() {
  if (chromiumPath()) return;
  console.log('Installing Chromium …');
  const isInstalled =
    process.getuid?.() === 0 &&
    run('apt-get', 'update', '-qq') &&
    run('apt-get', 'install', '-y', '-qq', 'chromium');
  if (isInstalled && chromiumPath()) return;
  console.error(
    'The tests need Chromium. Install it, or name it in the environment: CHROMIUM=/path/to/chromium',
  );
  process.exit(1);
}

installChromium();
rmSync('dist/failed', { recursive: true, force: true });
check('Types', 'npx', 'tsc', '--noEmit');
const colors = process.stdout.isTTY ? 'force' : 'off';
check('Lint', 'npx', 'biome', 'ci', '--error-on-warnings', `--colors=${colors}`);

const chosen = process.argv.slice(2);
if (chosen.length > 0) {
  check('Tests', 'npx', 'vitest', 'run', ...chosen);
} else {
  // One kind after the other: browsers that share a processor with everything else answer too late.
  const kinds = { unit: '100%', components: '1', journeys: '50%' };
  for (const [kind, workers] of Object.entries(kinds)) {
    check(`Tests: ${kind}`, 'npx', 'vitest', 'run', '--project', kind, `--maxWorkers=${workers}`);
  }
}
