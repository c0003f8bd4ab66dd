/*
 * Sums up the bytes of the server's answers while a signed-in phone restarts, and compares them
 * with the same bodies gzipped here. The listener is set before the restart and gathers promises,
 * which are awaited before the application stops, as the bodies are read from the browser.
 */
import { gzipSync } from 'node:zlib';
import { Application } from '../e2e/application.ts';
import type { Figure } from './figure.ts';

/** What the server's answers weigh when somebody who is signed in opens the application. */
export async function* warmStartFigures(): AsyncGenerator<Figure> {
  const application = await Application.start();
  const phone = await application.openPhone({ as: 'anna' });
  const answers: Promise<{ sent: number; packed: number }>[] = [];
  phone.desk.on('requestfinished', (request) => {
    // The panel beside the phone asks too.
    if (!request.url().endsWith('/relay') || request.frame() !== phone.desk.frame('patient')) return;
    const weigh = async () => {
      const { responseBodySize } = await request.sizes();
      const body = await (await request.response())!.body();
      return { sent: responseBodySize, packed: gzipSync(body).length };
    };
    answers.push(weigh());
  });
  await phone.restart();
  await phone.top.getByTestId('home').waitFor();
  // Answers that come after the home screen belong to the start too.
  await phone.desk.waitForTimeout(3000);
  const weights = await Promise.all(answers);
  await application.stop();
  // In kilobytes; 60 sent against 50 gzipped is a ratio of 1.2, just within the limit.
  const sum = (key: 'sent' | 'packed') => weights.reduce((total, weight) => total + weight[key], 0) / 1000;
  yield {
    what: "The server's answers at a start with a session",
    value: sum('sent'),
    unit: 'kB',
    comparison: { what: 'gzipped', value: sum('packed') },
    limit: 1.2,
  };
}
