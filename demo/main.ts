import { people, startDemoPlatform } from './server';

const platform = await startDemoPlatform({ port: Number(process.env.PORT ?? 8090) });
console.log(`The demo platform answers at ${platform.url} and ${platform.secondUrl}\n`);
for (const { instance, username, password, profile, special } of people) {
  console.log(`${instance.padEnd(9)} ${username.padEnd(7)} ${password}  ${profile.padEnd(18)} ${special}`);
}
