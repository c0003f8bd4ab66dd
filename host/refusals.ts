import { UpstreamError } from './connection.ts';
import { allowedOrigins, type HostSettings } from './settings.ts';
import { warnOnce } from './warn_once.ts';

const refused = new Set<string>();
/** Whoever reaches the host can cause these. */
const mostTold = 100;

/** The host won't do what a page asks for. Its console says so, once, so that the operator can allow it. */
export function refuse(reason: string, remedy: string): UpstreamError {
  if (refused.size < mostTold) {
    refused.add(reason);
    warnOnce(`Refused: ${reason}. ${remedy}`);
  }
  return new UpstreamError('forbidden', reason);
}

export function checkOrigin({ protocol, origin }: URL, settings: HostSettings) {
  // The origin of a "blob:" address is that of the address within.
  if (/^https?:$/.test(protocol) && allowedOrigins(settings).has(origin)) return;
  throw refuse(
    `${origin} is not among the servers of this host`,
    'To allow it, add it to "instances" in remoteConfig, or to "origins"',
  );
}
