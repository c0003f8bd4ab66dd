/*
 * Starts the application inside the page of a simulated phone, or shows a link to the desk when no
 * phone answers.
 */
import { installPlatform } from '@/platform/platform';
import { simulatedPlatform } from '../phone/simulated_platform';
import { fillInWhenAsked } from './autofill';
import { connectPhone, deskOrigin } from './connect';
import { emptyStores } from './empty_stores';

/** The application on a simulated phone: the phone first, then the same start as everywhere. */
async function start() {
  const connection = await connectPhone({ context: 'application' });
  if (!connection) return explain();
  if (connection.isEmptied) await emptyStores();
  // Imported only now, as main is below, so that their code first runs after the stores have been
  // emptied.
  const { browserPlatform } = await import('@/platform/browser_platform');
  installPlatform(simulatedPlatform(connection.phone, await browserPlatform()));
  fillInWhenAsked(connection.phone);
  // Has to come last: the application needs the platform installed before it starts.
  await import('@/main');
}

function explain() {
  const desk = document.createElement('a');
  desk.href = `${deskOrigin}/simulator.html`;
  desk.textContent = 'Open the phones on the desk';
  document.body.append('This page is the screen of a simulated phone and does nothing alone. ', desk);
}

await start();
