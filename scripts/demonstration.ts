import { startDemoPlatform } from '../demo/server.ts';
import { startHost } from '../host/server.ts';
import { builtPages } from './built_pages.ts';

export interface Ports {
  /** The host's; 0 takes a free one. */
  port: number;
  platformPort: number;
}

/** The host with the built application, or another folder of pages, and the demo platform that it talks to. */
export async function startDemonstration({
  port,
  platformPort,
  folder = builtPages(),
}: Ports & { folder?: string }) {
  const platform = await startDemoPlatform({ port: platformPort });
  const remoteConfig = {
    instances: [
      { name: 'Rosewood', url: platform.url },
      { name: 'Juniper', url: platform.secondUrl },
    ],
    allowedSHAFingerprints: [],
    reportErrorLength: { automatic: 1000 },
    // A simulated phone with an older version meets the required update, or the recommended one.
    minAppVersion: {
      minAppVersionRequired: '0.8.0',
      appVersionRecommended: '1.0.0',
      urlAndroid: 'https://store.example/kelvora',
    },
    privacyPolicy: {
      pt: `${platform.url}/privacy/pt.html`,
      other: `${platform.url}/privacy/en.html`,
    },
    gamificationBaseUrl: platform.url,
    foodDatabase: { url: platform.url, userId: 'demo' },
  };
  const host = await startHost({
    ...{ port, folder, remoteConfig },
    pagesMayNameProxy: true,
    webViewName: 'pages',
  }).catch(async (error) => {
    await platform.stop();
    throw error;
  });
  return {
    url: `http://desk.localhost:${host.port}/simulator.html`,
    platform,
    host,
    async stop() {
      await Promise.all([host.stop(), platform.stop()]);
    },
  };
}
