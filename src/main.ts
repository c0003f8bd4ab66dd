import './app.css';
import { showApplication } from './app';
import { Router } from './core/navigation/router';
import { browserPlatform } from './platform/browser_platform';
import { installPlatform, platform } from './platform/platform';
import { routes } from './routes';
import { initializeApp } from './start_up';

Router.routes = routes;

/** A page that brings its own phone has installed it before. */
async function main() {
  if (!platform) installPlatform(await browserPlatform());
  await Promise.all([initializeApp(), Router.preload('/splash_screen')]);
  showApplication();
}

await main();
