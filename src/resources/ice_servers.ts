import { anything, listOf, record, text, withDefault } from '@/models/record';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';

/** A TURN server, through which a call finds its way between two networks, or a STUN server, which needs no user. */
class IceServer extends record({
  urls: listOf(text),
  username: withDefault(text, ''),
  credential: withDefault(text, ''),
}) {}

/** The operator's servers for calls: "iceServers" of the remote configuration lists them as JSON. */
export function iceServers(): RTCIceServer[] {
  return attempt('The list of ICE servers', () => {
    const servers = listOf(anything).read(JSON.parse(platform.remoteConfig.get('iceServers') ?? '[]'));
    return servers.flatMap((server, index) =>
      attempt(`ICE server ${index + 1}`, () => usablePart(IceServer.fromJson(server))),
    );
  });
}

/** The error would quote the text, and the credentials in it. */
function attempt(what: string, read: () => RTCIceServer[]): RTCIceServer[] {
  try {
    return read();
  } catch {
    void Utils.logError(`${what} cannot be read`);
    return [];
  }
}

/** A browser refuses the whole list, and with it every call, for one address that it can't read. */
function usablePart({ urls, username, credential }: IceServer): RTCIceServer[] {
  const hasUser = username !== '' && credential !== '';
  const usable = urls.filter((url) => isIceAddress(url) && (hasUser || url.startsWith('stun:')));
  if (usable.length < urls.length) {
    const others = urls.filter((url) => !usable.includes(url));
    void Utils.logError(`Calls do without the ICE servers ${others.join(', ')}`);
  }
  return usable.length > 0 ? [{ urls: usable, username, credential }] : [];
}

/** "turn:turn.example:3478", with "?transport=tcp" or without. */
function isIceAddress(url: string): boolean {
  const [, scheme, server = '', transport] =
    /^(stun|turns?):([^\s/\\?#@]+?)(\?transport=(?:udp|tcp))?$/.exec(url) ?? [];
  if (scheme === 'stun' && transport) return false;
  return !/:0*$/.test(server) && URL.canParse(`http://${server}`);
}
