import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type RunningHost, startHost } from '../../host/server.ts';
import { buildPages } from '../../scripts/built_pages.ts';

/** The application as people get it, served until a test takes its host away. */
export async function buildApplication() {
  const folder = await mkdtemp(join(tmpdir(), 'application-'));
  buildPages(folder, 'production');
  let host: RunningHost = await startHost({ folder, port: 0 });
  const { port, url } = host;
  return {
    folder,
    url,
    stopHost: () => host.stop(),
    async restartHost() {
      host = await startHost({ folder, port });
    },
    /** Requests arrive, and nothing comes back, until the function that it answers is called. */
    async silenceHost() {
      await host.stop();
      const silent = createServer(() => {}).listen(port, 'localhost');
      await once(silent, 'listening');
      return async () => {
        silent.close().closeAllConnections();
        host = await startHost({ folder, port });
      };
    },
    async remove() {
      await host.stop();
      await rm(folder, { recursive: true, force: true });
    },
  };
}
