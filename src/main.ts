import './app.css';
import { showApplication } from './app';
import { browserPlatform } from './platform/browser_platform';
import { installPlatform, platform } from './platform/platform';
import { initializeApp } from './start_up';

/** A page that brings its own phone has installed it before. */
async function main() {
  if (!platform) installPlatform(await browserPlatform());
  await initializeApp();
  showApplication();
}

await main();
