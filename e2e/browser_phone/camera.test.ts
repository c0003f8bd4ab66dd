import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { newProfile, openPhone, servePhone } from './phone_page.ts';

const packet = new URL('../../simulator/desk/panel/camera/orange_juice.jpg', import.meta.url);

test('the barcode of a packet is read from what the camera sees', async () => {
  const server = await servePhone();
  onTestFinished(server.close);
  const profile = await newProfile();
  onTestFinished(profile.remove);
  const film = join(profile.folder, 'film.mjpeg');
  await writeFile(film, await readFile(packet));
  const browser = await profile.start([
    ...['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    `--use-file-for-fake-video-capture=${film}`,
  ]);
  onTestFinished(() => browser.close());

  const { phone } = await openPhone(browser, server.url);
  const seen = await phone.evaluate(async ({ camera, barcodes }) => {
    const live = await camera.open();
    const code = await barcodes.read(await live.takeFrame());
    live.close();
    const { zoom, canLight, picture } = live;
    return { code, zoom, canLight, isOn: picture.active };
  });
  expect(seen).toEqual({ code: '2000000000190', zoom: { min: 1, max: 1 }, canLight: false, isOn: false });
});
