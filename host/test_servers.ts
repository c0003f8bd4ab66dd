import { createHash, X509Certificate } from 'node:crypto';
import { mkdtemp, writeFile } from 'node:fs/promises';
import http from 'node:http';
import https from 'node:https';
import { type AddressInfo, connect, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { generate } from 'selfsigned';
import { onTestFinished } from 'vitest';

export interface Certificate {
  key: string;
  cert: string;
  /** 64 hexadecimal digits. */
  fingerprint: string;
  /** The certificate as an authority to trust. */
  file: string;
}

export async function makeCertificate(): Promise<Certificate> {
  const made = await generate([{ name: 'commonName', value: 'localhost' }], {
    keyType: 'ec',
    algorithm: 'sha256',
    extensions: [{ name: 'subjectAltName', altNames: [{ type: 2, value: 'localhost' }] }],
  });
  const file = join(await temporaryFolder(), 'certificate.pem');
  await writeFile(file, made.cert);
  const fingerprint = createHash('sha256').update(new X509Certificate(made.cert).raw).digest('hex');
  return { key: made.private, cert: made.cert, fingerprint, file };
}

export const temporaryFolder = () => mkdtemp(join(tmpdir(), 'host-'));

/** Listens on a free port until the test ends. */
async function listening(server: Server): Promise<number> {
  const open = new Set<Socket>();
  server.on('connection', (socket) => open.add(socket));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => {
    server.close();
    for (const socket of open) socket.destroy();
  });
  return (server.address() as AddressInfo).port;
}

/** A platform that notes what reaches it. */
export async function startPlatform(listener: http.RequestListener, certificate?: Certificate) {
  const requests: string[] = [];
  const connections = new Set<Socket>();
  const note: http.RequestListener = (request, response) => {
    requests.push(`${request.method} ${request.url}`);
    connections.add(request.socket);
    listener(request, response);
  };
  const server = certificate ? https.createServer(certificate, note) : http.createServer(note);
  const port = await listening(server);
  const origin = `${certificate ? 'https' : 'http'}://localhost:${port}`;
  return { origin, requests, connections };
}

/** A proxy that tunnels, and notes where to. */
export async function startProxy(onTunnel = (_: Socket) => {}) {
  const targets: string[] = [];
  const server = http.createServer().on('connect', (request, socket) => {
    targets.push(String(request.url));
    const port = Number(String(request.url).split(':').at(-1));
    const onward = connect(port, '127.0.0.1', () => {
      socket.write('HTTP/1.1 200 Connected\r\n\r\n');
      onward.pipe(socket).pipe(onward);
      onTunnel(socket as Socket);
    });
    onward.on('error', () => socket.destroy());
    socket.on('error', () => onward.destroy());
  });
  return { host: 'localhost', port: await listening(server), targets };
}
