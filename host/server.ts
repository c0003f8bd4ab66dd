import type { Server } from 'node:http';
import { createAdaptorServer } from '@hono/node-server';
import { Hono } from 'hono';
import { relay } from './relay.ts';
import { securityHeaders } from './security_headers.ts';
import {
  applicationOf,
  type CurrentSettings,
  defaultAddress,
  type HostSettings,
  isLoopback,
} from './settings.ts';
import { staticFiles } from './static_files.ts';
import { maxHeaderSize, Upstream } from './upstream.ts';
import { webView } from './web_view.ts';

export interface RunningHost {
  url: string;
  port: number;
  stop(): Promise<void>;
}

const serverOptions = {
  maxHeaderSize,
  // An upload takes as long as it takes. Without a limit for all of it, the headers need one of their own.
  requestTimeout: 0,
  headersTimeout: 60_000,
};

/**
 * Serves the application and does for it what a web page cannot.
 * Port, address, folder and authorities hold until it stops; the rest is asked for at every request.
 */
export async function startHost(
  settings: HostSettings,
  currentSettings: CurrentSettings = async () => settings,
): Promise<RunningHost> {
  const upstream = await Upstream.trusting(settings.authorities);
  const app = new Hono();
  app.use(securityHeaders);
  app.use(async (c, next) => {
    // A page in the web view would otherwise pass for the application here.
    const isWebView = applicationOf(c.req.header('host') ?? '', settings.webViewName) !== undefined;
    return isWebView && c.req.path !== '/web-view' ? c.notFound() : next();
  });
  app.get('/remote-config.json', async (c) => {
    const values = Object.entries((await currentSettings()).remoteConfig ?? {});
    const texts = Object.fromEntries(values.map(([key, value]) => [key, JSON.stringify(value)]));
    return c.json(texts, 200, { 'cache-control': 'no-store' });
  });
  app.route('/relay', relay(upstream, currentSettings));
  app.route('/web-view', webView(upstream, currentSettings, settings.webViewName));
  app.route('/', staticFiles(settings.folder));

  const address = settings.address ?? defaultAddress;
  const server = createAdaptorServer({ fetch: app.fetch, serverOptions }) as Server;
  const port = await listen(server, settings.port, address);
  const name = isLoopback(address) || /^(0\.0\.0\.0|::)$/.test(address) ? 'localhost' : address;
  return {
    url: `http://${name}:${port}`,
    port,
    stop: async () => {
      upstream.close();
      const closed = new Promise((resolve) => server.close(resolve));
      server.closeAllConnections();
      await closed;
    },
  };
}

function listen(server: Server, port: number, address: string): Promise<number> {
  return new Promise((resolve, reject) => {
    server.once('error', (cause: NodeJS.ErrnoException) => {
      const taken = cause.code === 'EADDRINUSE';
      reject(taken ? new Error(`Port ${port} is in use; choose another one.`, { cause }) : cause);
    });
    server.listen(port, address, () => {
      const bound = server.address();
      resolve(typeof bound === 'object' && bound ? bound.port : port);
    });
  });
}
