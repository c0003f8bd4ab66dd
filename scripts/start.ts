import { people } from '../demo/server.ts';
import { startDemonstration } from './demonstration.ts';

const port = Number(process.env.PORT ?? 8080);
const platformPort = Number(process.env.DEMO_PORT ?? port + 1);

try {
  const demonstration = await startDemonstration({ port, platformPort });
  console.log(`\nOpen ${demonstration.url}\n\nThese people can sign in:\n`);
  const rows = people.map(({ name, username, password, profile, special }) => [
    username,
    password,
    profile,
    `${name}, ${special}`,
  ]);
  const width = (column: number) => Math.max(...rows.map((row) => row[column].length)) + 2;
  for (const row of rows) console.log(`  ${row.map((text, column) => text.padEnd(width(column))).join('')}`);
  console.log('\nCtrl-C stops everything.\n');
  const stop = () => void demonstration.stop().then(() => process.exit());
  process.once('SIGINT', stop).once('SIGTERM', stop);
} catch (error) {
  const { message, code, port: taken } = error as NodeJS.ErrnoException & { port?: number };
  console.error(code === 'EADDRINUSE' ? `Port ${taken} is in use.` : message);
  console.error('Other ports can be chosen: PORT=9000 npm start');
  process.exitCode = 1;
}
