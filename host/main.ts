import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { startHost } from './server.ts';
import { followSettings, readSettings } from './settings_file.ts';

const file = process.env.HOST_SETTINGS;

try {
  const settings = await readSettings(file);
  if (!existsSync(join(settings.folder, 'index.html'))) {
    throw new Error(`${settings.folder} holds no built application.`);
  }
  const host = await startHost(settings, followSettings(settings, file));
  console.log(`The application is at ${host.url}`);
  const stop = () => void host.stop().then(() => process.exit());
  process.once('SIGINT', stop).once('SIGTERM', stop);
} catch (error) {
  console.error(`The host can't start: ${error instanceof Error ? error.message : error}`);
  process.exitCode = 1;
}
