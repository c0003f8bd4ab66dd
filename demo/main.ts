import { listedPeople } from './people';
import { startDemoPlatform } from './server';

const platform = await startDemoPlatform({ port: Number(process.env.PORT ?? 8090) });
console.log(`The demo platform answers at ${platform.url} and ${platform.secondUrl}\n\n${listedPeople()}`);
