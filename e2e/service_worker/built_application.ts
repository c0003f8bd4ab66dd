import { mkdtemp, rm } from 'node:fs/promises';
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
    async remove() {
      await host.stop();
      await rm(folder, { recursive: true, force: true });
    },
  };
}
