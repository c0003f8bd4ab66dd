import type { IncomingMessage } from 'node:http';
import { isIP } from 'node:net';
import { type HostSettings, isLoopback } from './settings.ts';

/**
 * Tells a server platform who asks, as a web server before it would. Otherwise all people have the host's address, and
 * whoever mistypes a password too often locks out everybody. No other server learns it.
 */
export function callerFor(
  target: URL,
  request: IncomingMessage,
  { remoteConfig }: HostSettings,
): Record<string, string> {
  const instances = remoteConfig?.instances ?? [];
  const address = addressOf(request);
  const isTold = address && instances.some(({ url }) => new URL(url).origin === target.origin);
  return isTold ? { 'x-forwarded-for': address } : {};
}

/** Only a web server on this machine is believed when it names somebody else. */
function addressOf({ socket, headers }: IncomingMessage): string | undefined {
  const address = socket.remoteAddress?.replace(/^::ffff:/i, '') ?? '';
  if (!isLoopback(address)) return address;
  const named = String(headers['x-forwarded-for'] ?? '')
    .split(',')
    .at(-1)!
    .trim();
  return isIP(named) ? named : undefined;
}
