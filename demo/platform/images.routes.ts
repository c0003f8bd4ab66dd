/*
 * Draws the pictures that the platform serves as small SVG images, without any stored files. The
 * routes find a person or a device by number, shorten its name to initials and pass both to
 * `drawing`; the logo uses a fixed sign and colour.
 */
import { Refusal } from './refusal';
import { picture, type Route } from './route';
import { digits, optional, text } from './shapes';

/**
 * `drawing` takes the remainder of its number as the index: with six colours, number 8 gives index
 * 2. The same person or device therefore keeps its colour, and a change in the length of this list
 * shifts the colours.
 */
const colours = ['#009ebb', '#00445e', '#b3467c', '#7a5bb0', '#3d7f3f', '#c0642b'];

/** A round picture with a few letters. */
export const drawing = (letters: string, number: number) =>
  new Response(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="200" height="200">
<rect width="100" height="100" fill="${colours[number % colours.length]}"/>
<text x="50" y="64" font-family="sans-serif" font-size="40" fill="#fff" text-anchor="middle">${letters}</text>
</svg>`,
    { headers: { 'content-type': 'image/svg+xml' } },
  );

/**
 * Each word shrinks to its first letter and loses the space after it, then two letters are kept:
 * "Blood pressure monitor" becomes "Bpm" and then "Bp".
 */
const initials = (name: string) => name.replace(/(\w)\w*\s*/g, '$1').slice(0, 2);

/** The institution's logo is seen before anyone has signed in. */
const logo: Route = { method: 'GET', path: '/images/logo.svg', answer: () => drawing('✿', 0) };

export const imagesRoutes = [
  logo,
  picture('/rest/WsImageManager/Entity/:id', {}, ({ data, id }) => {
    const account = data.accounts.find((each) => each.idEntity === id);
    if (!account) throw new Refusal(404, 'there is no picture of this person');
    return drawing(initials(account.person.name), id);
  }),
  picture(
    '/rest/WsImageManager/Device',
    {
      idDevice: digits,
      profile: optional(text),
      idInstitution: optional(text),
      language: optional(text),
    },
    ({ data, fields }) => {
      // Only `idDevice` has a say in the picture; the optional fields are accepted but not read.
      const device = data.devices.find((each) => each.idDevice === fields.idDevice);
      if (!device) throw new Refusal(404, 'there is no picture of this device');
      return drawing(initials(device.deviceType), device.idDevice);
    },
  ),
];
