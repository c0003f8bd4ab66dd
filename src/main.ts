import './app.css';
import { showApplication } from './app';
import { Router } from './core/navigation/router';
import { browserPlatform } from './platform/browser_platform';
import { installPlatform, platform } from './platform/platform';
import { routes } from './routes';
import { initializeApp } from './start_up';
import * as Utils from './utils/logging';

Router.routes = routes;

/** A page that brings its own phone has installed it before. */
async function main() {
  if (!platform) installPlatform(await browserPlatform());
  // What can't be loaded is tried again when it is opened.
  const preloaded = Router.preload('/splash_screen').catch(Utils.logFailure);
  await Promise.all([initializeApp(), preloaded]);
  showApplication();
}

await main();
