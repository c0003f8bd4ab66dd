import { createServer, type IncomingMessage, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import type { BrowserContext, JSHandle, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningHost, startHost } from '../../host/server.ts';
import type { HttpRequest } from '../../src/platform/http/http_transport.ts';
import type { Platform } from '../../src/platform/platform.ts';
import { newProfile, openPhone, servePhone } from './phone_page.ts';

let platformServer: Server;
let platformUrl: string;
let host: RunningHost;
let server: Awaited<ReturnType<typeof servePhone>>;
let profile: Awaited<ReturnType<typeof newProfile>>;
let browser: BrowserContext;
let page: Page;
let phone: JSHandle<Platform>;

const bodyOf = async (request: IncomingMessage) => Buffer.concat(await request.toArray()).toString();

beforeAll(async () => {
  platformServer = createServer(async (request, response) => {
    if (request.url === '/slow') return;
    if (request.url === '/large') {
      response.writeHead(200, { 'content-length': 15 });
      for (let part = 0; part < 15; part++) {
        response.write('.');
        await pause(200);
      }
      response.end();
      return;
    }
    if (request.url === '/captcha') {
      response.setHeader('content-type', 'text/html');
      response.end('<!doctype html><script>Captcha.postMessage("solved")</script>');
      return;
    }
    response.writeHead(418, { 'X-Name': 'value' });
    response.end(`${request.method} ${request.headers.authorization} ${await bodyOf(request)}`);
  }).listen(0);
  platformUrl = `http://localhost:${(platformServer.address() as AddressInfo).port}`;
  const unreachable = 'http://localhost:1';
  host = await startHost({
    port: 0,
    folder: 'public',
    remoteConfig: { instances: [{ name: 'One', url: platformUrl }] },
    origins: [unreachable],
  });
  server = await servePhone(
    Object.fromEntries(
      ['/relay', '/remote-config.json', '/web-view'].map((path) => [path, { target: host.url }]),
    ),
  );
  profile = await newProfile();
  browser = await profile.start();
  ({ page, phone } = await openPhone(browser, server.url));
});

afterAll(async () => {
  await browser?.close();
  await profile?.remove();
  await server?.close();
  await host?.stop();
  platformServer.closeAllConnections();
  platformServer.close();
});

const send = (request: Partial<HttpRequest>) =>
  phone.evaluate(
    async ({ http }, sent) => {
      try {
        const { status, headers, body } = await http.send(sent);
        return { status, name: headers['x-name'], body: new TextDecoder().decode(body) };
      } catch (error) {
        return (error as { failure: string }).failure;
      }
    },
    { method: 'post', url: platformUrl, headers: {}, timeoutMs: 5000, fingerprints: [], ...request },
  );

test('a request reaches the server, and its answer the page, whatever the status', async () => {
  const answer = await send({ headers: { Authorization: 'Bearer ação' }, body: 'dor=não' });
  expect(answer).toEqual({ status: 418, name: 'value', body: 'POST Bearer ação dor=não' });
});

test.each([
  ['connection', { url: 'http://localhost:1/' }],
  ['timeout', { url: '/slow', timeoutMs: 200 }],
  ['forbidden', { url: 'http://elsewhere.example/' }],
])('a request without an answer fails as %s', async (failure, request) => {
  expect(await send({ ...request, url: new URL(request.url, platformUrl).href })).toBe(failure);
});

test('a large file on a slow line arrives, however long it takes', async () => {
  const answer = await send({ url: `${platformUrl}/large`, timeoutMs: 600 });
  expect(answer).toMatchObject({ status: 200, body: '.'.repeat(15) });
});

test('a large photograph leaves on a slow line, however long it takes', async () => {
  const line = await browser.newCDPSession(page);
  const conditions = { offline: false, latency: 0, downloadThroughput: -1 };
  await line.send('Network.emulateNetworkConditions', { ...conditions, uploadThroughput: 100_000 });
  const body = 'x'.repeat(400_000);
  const answer = await send({ body, timeoutMs: 500 });
  await line.send('Network.emulateNetworkConditions', { ...conditions, uploadThroughput: -1 });
  expect(answer).toMatchObject({ status: 418, body: `POST undefined ${body}` });
});

test('the remote configuration is fetched once in its interval, and kept for the next start', async () => {
  const fetches: string[] = [];
  page.on(
    'request',
    (request) => request.url().endsWith('/remote-config.json') && fetches.push(request.url()),
  );
  const limits = { timeoutMs: 5000, minimumIntervalMs: 60_000 };
  const fetched = await phone.evaluate(async ({ remoteConfig }, given) => {
    const before = remoteConfig.get('instances');
    await remoteConfig.fetchAndActivate(given);
    await remoteConfig.fetchAndActivate(given);
    return [before, remoteConfig.get('instances')];
  }, limits);
  expect(fetched).toEqual([undefined, JSON.stringify([{ name: 'One', url: platformUrl }])]);
  expect(fetches).toHaveLength(1);

  const next = await openPhone(browser, server.url);
  expect(await next.phone.evaluate(({ remoteConfig }) => remoteConfig.get('instances'))).toBe(fetched[1]);
});

test('a page in a web view talks over its channel, and nobody else does', async () => {
  const messages = await phone.evaluate(async ({ webViews }, url) => {
    const heard: string[] = [];
    const view = webViews.open(url, 'Captcha');
    const frame = document.createElement('iframe');
    view.listen(frame, (message) => heard.push(message));
    window.postMessage({ webView: 'Captcha', message: 'forged' });
    frame.src = view.source;
    document.body.append(frame);
    while (heard.length === 0) await new Promise((resolve) => setTimeout(resolve, 10));
    return heard;
  }, `${platformUrl}/captcha`);
  expect(messages).toEqual(['solved']);
});

test('a host that cannot be reached counts as no connection', async () => {
  await browser.setOffline(true);
  expect(await send({})).toBe('connection');
  await browser.setOffline(false);
});
