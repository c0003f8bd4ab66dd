import { createServer } from 'vite';
import { type Ports, startDemonstration } from './demonstration.ts';
import { exchangedScreens } from './exchanged_screens.ts';

/** As a demonstration, but with the sources as they are at any moment: Vite serves the pages, the host the rest. */
export async function startDevelopment({ port, platformPort }: Ports) {
  const demonstration = await startDemonstration({ port: 0, platformPort, folder: 'public' });
  const behindPages = ['/relay', '/web-view', '/remote-config.json'];
  const pages = await createServer({
    mode: 'demo',
    plugins: [exchangedScreens()],
    server: {
      host: '127.0.0.1',
      port,
      strictPort: true,
      // Under the name that the page was asked for, by which the host knows its web view.
      proxy: Object.fromEntries(behindPages.map((path) => [path, { target: demonstration.host.url }])),
    },
  });
  const stop = async () => {
    await Promise.all([pages.close(), demonstration.stop()]);
  };
  await pages.listen().catch(async (error) => {
    await stop();
    throw error;
  });
  return { url: `http://desk.localhost:${port}/simulator.html`, stop };
}
