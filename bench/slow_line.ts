import { request } from 'node:http';
import { createSecureServer, type Http2ServerRequest, type Http2ServerResponse } from 'node:http2';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { generate } from 'selfsigned';

const bytesPerMs = 1.6e6 / 8 / 1000;
const delayMs = 75;

/**
 * A slow mobile network before a host, and the web server that stands there in real use, with HTTPS and HTTP/2. All
 * connections share the line. (The browser itself can only slow down pages, not their service worker.)
 */
export async function openSlowLine(hostUrl: string) {
  const { private: key, cert } = await generate([{ name: 'commonName', value: 'localhost' }]);
  const webServer = createSecureServer({ key, cert }, passOn(hostUrl));
  const webServerPort = await listen(webServer);
  const line = new Line();
  const network = createServer({ noDelay: true }, (phone) =>
    line.join(phone, connect({ port: webServerPort, noDelay: true })),
  );
  const port = await listen(network);
  return {
    url: `https://localhost:${port}`,
    /** For what it has brought so far, the line needs at least so long. */
    neededMs: () => line.broughtBytes / bytesPerMs,
    close() {
      line.cut();
      network.close();
      webServer.close();
    },
  };
}

class Line {
  broughtBytes = 0;
  private freeAt = 0;
  private readonly ends = new Set<Socket>();

  join(phone: Socket, server: Socket) {
    for (const end of [phone, server]) {
      this.ends.add(end);
      end.on('error', () => {});
      end.on('close', () => {
        this.ends.delete(end);
        phone.destroy();
        server.destroy();
      });
    }
    phone.on('data', (bytes) => void setTimeout(() => server.write(bytes), delayMs));
    this.bring(server, phone);
  }

  cut() {
    for (const end of this.ends) end.destroy();
  }

  private bring(server: Socket, phone: Socket) {
    server.on('data', async (bytes) => {
      // What has to wait is not read yet, so that other connections come between.
      server.pause();
      this.broughtBytes += bytes.length;
      this.freeAt = Math.max(this.freeAt, performance.now()) + bytes.length / bytesPerMs;
      await pause(this.freeAt - performance.now());
      setTimeout(() => phone.write(bytes), delayMs);
      server.resume();
    });
  }
}

const passOn = (hostUrl: string) => (asked: Http2ServerRequest, answer: Http2ServerResponse) => {
  const { method, url, authority } = asked;
  const headers = Object.entries(asked.headers).filter(([name]) => !name.startsWith(':'));
  const toHost = request(new URL(url, hostUrl), {
    method,
    headers: { ...Object.fromEntries(headers), host: authority },
  });
  toHost.on('response', (response) => {
    const { connection, 'transfer-encoding': encoding, 'keep-alive': kept, ...rest } = response.headers;
    answer.writeHead(response.statusCode!, rest);
    response.pipe(answer);
  });
  toHost.on('error', () => answer.destroy());
  asked.pipe(toHost);
};

const listen = (server: { listen(port: number, done: () => void): unknown; address(): unknown }) =>
  new Promise<number>((resolve) => {
    server.listen(0, () => resolve((server.address() as AddressInfo).port));
  });
