import { expect, test } from 'vitest';
import type { Phone } from '../application.ts';
import { startApplication } from '../start_application.ts';

const application = await startApplication();
let phone: Phone;

async function photograph(name: string) {
  await phone.showToCamera(name);
  await phone.button('Take a picture').click();
  await phone.button('Read the number').waitFor();
}

/** Moves the picture behind its frame, by shares of the frame's box. */
async function move(right: number, down: number) {
  const { x, y, width, height } = (await phone.top.getByTestId('container').boundingBox())!;
  const [startX, startY] = [x + width / 2, y + height / 2];
  await phone.desk.mouse.move(startX, startY);
  await phone.desk.mouse.down();
  await phone.desk.mouse.move(startX + right * width, startY + down * height, { steps: 5 });
  await phone.desk.mouse.up();
}

const enlarge = (zoom: number) => phone.top.getByLabel('Enlarge the picture').fill(String(zoom));

async function read() {
  await phone.button('Read the number').click();
  await phone.text(/right value|another picture/).waitFor({ timeout: 40_000 });
}

async function choose(kind: string) {
  await phone.button('Type it in yourself').click();
  await phone.text(kind, { exact: true }).click();
  await phone.button('Photograph the display').click();
}

test('how to take the picture can be read at once, in large letters too', async () => {
  phone = await application.openPhone({ as: 'anna' });
  const browser = await phone.desk.context().newCDPSession(phone.desk);
  await browser.send('Emulation.setEmulatedOSTextScale', { scale: 1.5 });
  await phone.button('Add something').click();
  await phone.button('Take a measurement').click();
  await choose('Blood pressure');
  const hint = phone.text(/^Take a picture of the number/);
  const room = async () => {
    const [{ y, height }, button] = await Promise.all(
      [hint, phone.button('Take a picture')].map(async (part) => (await part.boundingBox())!),
    );
    return button.y - (y + height);
  };
  await expect.poll(room).toBeGreaterThanOrEqual(0);
});

test('what a display shows is read from photographs, and sent', async () => {
  phone = await application.openPhone({ as: 'anna' });
  await phone.button('Add something').click();
  await phone.button('Take a measurement').click();

  await choose('Temperature');
  await photograph('no_digits');
  await read();
  await phone.text('No number could be read.').waitFor();
  await phone.button('Yes').click();
  await photograph('thermometer');
  await enlarge(2);
  await read();
  await phone.text('Temperature: 37.0 ºC').waitFor();
  await phone.button('Yes').click();

  await choose('Blood pressure');
  await photograph('blood_pressure');
  await enlarge(2);
  await move(0, 0.4);
  await read();
  await phone.text('Upper value (SYS): 119 mmHg').waitFor();
  await phone.button('Yes').click();
  await photograph('blood_pressure');
  await enlarge(2.6);
  await move(-0.3, 0);
  await read();
  await phone.text('69').waitFor();
  await phone.button('Yes').click();

  await phone.text('119/69').waitFor();
  await phone.button('Next').click();
  await phone.button('Send').click();
  await phone.text('The measurements were sent.').waitFor();
  const sent = application.platform.data.measurements.slice(-2).map(({ values }) => values);
  expect(sent).toEqual([['37.0'], ['119', '69']]);
  expect(application.platform.refusals).toEqual([]);
});
