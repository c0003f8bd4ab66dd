/*
 * Checks that the emulated band keeps its notes from a phone that has not proved itself. Each case
 * writes raw frames to a fresh band, collects what it notifies as hex and compares that with the
 * expected acknowledgements, refusals and commands.
 */
import { expect, test } from 'vitest';
import { standard } from './bytes';
import { MiBand8 } from './mi_band8';

const channel = (number: string) => ({ service: standard('fe95'), characteristic: standard(number) });
const aMoment = () => new Promise((resolve) => setTimeout(resolve, 5));

/** What the band answers to each of the phone's frames, which acknowledges nothing. */
async function talkTo(band: MiBand8, ...frames: string[]) {
  const answers: string[] = [];
  const notify = (_: unknown, bytes: Uint8Array) => answers.push(Buffer.from(bytes).toString('hex'));
  await band.connect({ notify, lose: () => band.disconnected() });
  for (const number of ['0051', '0052', '0053']) await band.subscribe(channel(number));
  for (const frame of frames) {
    await band.write(channel('0052'), Buffer.from(frame.replaceAll(' ', ''), 'hex'), false);
    // The band answers asynchronously, so its answers to one frame are collected before the next
    // is written.
    await aMoment();
  }
  band.disconnected();
  return answers;
}

const nonce = '00000202 0801101a 1a15f201120a10 000102030405060708090a0b0c0d0e0f';
const falseProof = `00000202 0801101b 1a298202 26 0a20 ${'00'.repeat(32)} 1202 0102`;
const accepted = '00000300';
const refused = '00000305';
const unknownPhone = '00000202080110051a024002';
/**
 * The band's nonce is random, so its answer is known by its beginning only and left out of the
 * comparison.
 */
const ownNonce = /^000002020801101a/;

// In the third case only the first 0202 is replaced, which changes the form in the header from 2
// to 1.
test.each([
  ['its notes before the phone has proved itself', ['00000202 08081002'], [refused]],
  ['anything to a nonce that is too short', ['00000202 0801101a 1a07f201040a020001'], [refused]],
  ['anything to a frame in another form', [nonce.replace('0202', '0201')], [refused]],
  [
    'its notes to a phone without the key',
    [nonce, falseProof, '00000202 08081002'],
    [accepted, accepted, unknownPhone, refused],
  ],
])('a band does not tell %s', async (_, frames, expected) => {
  const band = new MiBand8('02:00:00:00:0B:A8');
  // Gives the band notes to withhold, so a refusal does not merely come from having none.
  band.measure();
  const answers = await talkTo(band, ...frames);
  expect(answers.filter((answer) => !ownNonce.test(answer))).toEqual(expected);
});
