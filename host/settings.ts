export const firebaseKeys = ['projectId', 'appId', 'apiKey', 'messagingSenderId', 'vapidKey'] as const;

/** What the application reads at `/remote-config.json`. */
export interface RemoteConfig {
  instances?: { name: string; url: string; logo?: string }[];
  allowedSHAFingerprints?: string[];
  reportErrorLength?: Record<string, number>;
  minAppVersion?: Record<string, string>;
  /** TURN servers, through which calls find their way between two networks, and STUN servers, which need no user. */
  iceServers?: { urls: string[]; username?: string; credential?: string }[];
  /** The pages of the privacy policy: in Portuguese, and for everybody else. */
  privacyPolicy?: { pt: string; other: string };
  /** The project through which the server platform sends push messages, as Firebase's console shows it. */
  firebase?: Record<(typeof firebaseKeys)[number], string>;
  /** The server of the patients' coins and badges, one for all instances. */
  gamificationBaseUrl?: string;
  /** The server of Open Food Facts, and the user of it that searches for foods. */
  foodDatabase?: { url: string; userId: string };
  /** The pictures of maps, by addresses with {z}, {x} and {y}. Their server learns where patients are. */
  mapTiles?: { normal?: string; satellite?: string; attribution?: string };
}

export interface HostSettings {
  /** 0 takes a free one. */
  port: number;
  /** The address to listen at; without one only this machine reaches the host. */
  address?: string;
  /** The folder of the built application. */
  folder: string;
  remoteConfig?: RemoteConfig;
  /**
   * A name to put before the application's own host name. Pages in a web view run there, as at any other site, and
   * can be asked and answered by others. Without it they have no origin.
   */
  webViewName?: string;
  /** Servers that the relay reaches besides the instances. */
  origins?: string[];
  /** Whether a page opened on this machine may name any proxy. Never where others reach the host too. */
  pagesMayNameProxy?: boolean;
  /** The proxies, as `name:port`, that every page may name. */
  proxies?: string[];
  /** Files with certificates (PEM) of authorities to trust besides the well-known ones. */
  authorities?: string[];
}

/** The settings as they are now: they can change while the host runs. */
export type CurrentSettings = () => Promise<HostSettings>;

export const defaultAddress = '127.0.0.1';

/** Whether the host name of an address or of a `Host` header means this machine. */
export const isLoopback = (host: string) =>
  /^((localhost|.+\.localhost|127(\.\d+){3}|\[::1\])(:\d+)?|::1)$/i.test(host);

/** The host name of the application to which this one's web view belongs. */
export const applicationOf = (host: string, webViewName: string | undefined) =>
  webViewName && host.startsWith(`${webViewName}.`) ? host.slice(webViewName.length + 1) : undefined;

/** The servers that the relay may reach. Plain http is reached only where it is listed as such. */
export function allowedOrigins({ remoteConfig, origins = [] }: HostSettings): Set<string> {
  const instances = remoteConfig?.instances ?? [];
  const policy = Object.values(remoteConfig?.privacyPolicy ?? {});
  const rewards = remoteConfig?.gamificationBaseUrl;
  const foods = remoteConfig?.foodDatabase?.url;
  const urls = [...instances.flatMap(({ url, logo }) => [url, logo]), ...policy, rewards, foods, ...origins];
  return new Set(urls.flatMap((url) => (url && URL.canParse(url) ? new URL(url).origin : [])));
}
