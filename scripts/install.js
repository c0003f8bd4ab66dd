// Runs before anything is installed: plain JavaScript that imports nothing but Node.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const root = join(import.meta.dirname, '..');
const stamp = join(root, 'node_modules', '.package-lock.json');

/** What npm recorded at the last installation, against what the project asks for now. */
function isInstalled() {
  if (!existsSync(stamp)) return false;
  const versions = (file) => {
    const packages = Object.entries(JSON.parse(readFileSync(file, 'utf8')).packages);
    return new Map(packages.map(([path, { version }]) => [path, version]));
  };
  const installed = versions(stamp);
  const wanted = JSON.parse(readFileSync(join(root, 'package-lock.json'), 'utf8')).packages;
  return Object.entries(wanted).every(
    ([path, { version, optional }]) => !path || optional || installed.get(path) === version,
  );
}

export function installPackages() {
  if (isInstalled()) return;
  console.log('Installing packages …');
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
  const { status } = spawnSync(npm, ['ci', '--no-audit', '--no-fund'], { cwd: root, stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}
