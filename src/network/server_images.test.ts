import { expect, test } from 'vitest';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { ServerImages } from './server_images';

test('people’s pictures make room for those that were seen last, and whoever is on show stays', async () => {
  const phone = testPlatform();
  const asked: string[] = [];
  phone.http = {
    async send({ url }) {
      asked.push(new URL(url).pathname);
      return { status: 200, headers: {}, body: new Uint8Array(6_000_000) };
    },
  };
  installPlatform(phone);
  const images = new ServerImages();
  const show = async (name: string) => {
    const { source, release } = images.show(`https://server.example/${name}`, { isPerson: true });
    await source;
    return release;
  };
  await show('anna');
  // Three pictures of 6 MB fit into the 20 MB, a fourth doesn't: rui pushes out henk, since anna
  // is never released, so henk is asked for twice.
  for (const name of ['henk', 'lena', 'rui', 'lena', 'anna', 'henk']) (await show(name))();
  expect(asked).toEqual(['/anna', '/henk', '/lena', '/rui', '/henk']);
});
