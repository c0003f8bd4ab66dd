import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { WebSocket } from 'ws';
import { chromiumPath } from '../../scripts/chromium.ts';

interface Answer {
  id: number;
  result: { result?: { value?: unknown } };
}

/**
 * A browser with one page and no debugger on its service workers: with one, a new worker now and then waits for
 * good before it takes over.
 */
export async function startPlainBrowser() {
  const folder = await mkdtemp(join(tmpdir(), 'browser-'));
  const flags = ['--headless=new', '--no-sandbox', '--disable-popup-blocking', '--remote-debugging-port=0'];
  const browser = spawn(chromiumPath()!, [...flags, `--user-data-dir=${folder}`, 'about:blank'], {
    stdio: ['ignore', 'ignore', 'pipe'],
  });
  const page = new WebSocket(await findPage(browser.stderr));
  await once(page, 'open');

  let count = 0;
  const send = (method: string, params = {}) =>
    new Promise<Answer['result']>((resolve) => {
      const id = ++count;
      const onMessage = (data: unknown) => {
        const answer: Answer = JSON.parse(String(data));
        if (answer.id !== id) return;
        page.off('message', onMessage);
        resolve(answer.result);
      };
      page.on('message', onMessage);
      page.send(JSON.stringify({ id, method, params }));
    });

  return {
    open: (url: string) => send('Page.navigate', { url }),
    reload: () => send('Page.reload'),
    async evaluate(expression: string) {
      const answer = await send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true });
      return answer?.result?.value;
    },
    async close() {
      browser.kill();
      await once(browser, 'exit');
      await rm(folder, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

/** The browser writes its address when it is ready, and lists its pages there. */
async function findPage(output: NodeJS.ReadableStream): Promise<string> {
  for await (const line of createInterface(output)) {
    const address = /ws:\/\/([^/]+)/.exec(line)?.[1];
    if (!address) continue;
    output.resume();
    const targets = (await (await fetch(`http://${address}/json`)).json()) as Record<string, string>[];
    return targets.find(({ type }) => type === 'page')!.webSocketDebuggerUrl;
  }
  throw new Error('The browser did not start');
}
