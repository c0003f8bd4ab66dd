import { listedPeople } from '../demo/people.ts';
import { startDemonstration } from './demonstration.ts';
import { startDevelopment } from './development.ts';

const port = Number(process.env.PORT ?? 8080);
const platformPort = Number(process.env.DEMO_PORT ?? port + 1);
const start = process.argv.includes('--edited') ? startDevelopment : startDemonstration;

try {
  const demonstration = await start({ port, platformPort });
  console.log(`\nOpen ${demonstration.url}\n\nThese people can sign in:\n\n${listedPeople()}`);
  console.log('\nCtrl-C stops everything.\n');
  const stop = () => void demonstration.stop().then(() => process.exit());
  process.once('SIGINT', stop).once('SIGTERM', stop);
} catch (error) {
  const { message, port: taken } = error as Error & { port?: number };
  const isTaken = taken !== undefined || message.includes('in use');
  console.error(taken === undefined ? message : `Port ${taken} is in use.`);
  if (isTaken) console.error('Choose others: PORT=9000 npm start takes 9000 and 9001.');
  process.exitCode = 1;
}
