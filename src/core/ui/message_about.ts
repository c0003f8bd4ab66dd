import type { RouteEntry } from '../navigation/route_entry';

/**
 * How something for a patient went, to be said by one of their screens. Once that is closed, another patient may be
 * open: the message says then whom it is about.
 */
export const messageAbout = (patientName: string | null, message: string, { isClosing }: RouteEntry) =>
  isClosing && patientName ? `${patientName}: ${message}` : message;
