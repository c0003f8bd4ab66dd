import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { serve } from '@hono/node-server';
import { Hono } from 'hono';
import { WebSocketServer } from 'ws';
import { controlApp } from './control';
import { PlatformData } from './data/platform_data';
import { Faults } from './faults';
import type { InstanceName } from './people';
import { Captchas } from './platform/captcha';
import { instanceApp } from './platform/instance_app';
import type { Instance } from './platform/route';
import { Signaling } from './platform/signaling';
import { Tokens } from './platform/tokens';
import { type Frame, frameLine, type Received } from './record';

export type { Fault } from './faults';
export { type DemoPerson, people } from './people';
export { captchaChannel } from './platform/captcha';
export type { Frame, Received } from './record';

interface Options {
  /** 0 for any free port. */
  port: number;
  /** Takes one line for each refused request; the console without it. */
  log?: (line: string) => void;
}

const names: readonly InstanceName[] = ['rosewood', 'juniper'];

/** The demo platform while it runs, with all that a test or the simulator's panel may do to it. */
export class DemoPlatform {
  readonly faults = new Faults();
  /** Every request since the start or the last reset. */
  readonly received: Received[] = [];
  /** Every frame that came in on the signalling sockets. */
  readonly frames: Frame[] = [];
  private instances = this.newInstances();

  constructor(
    private readonly server: Server,
    readonly log: (line: string) => void,
  ) {}

  /** The API's base address. */
  get url() {
    return this.urlOf('rosewood');
  }

  /** The base address of the second instance, which has people of its own. */
  get secondUrl() {
    return this.urlOf('juniper');
  }

  /** What the first instance holds. */
  get data() {
    return this.instances.rosewood.data;
  }

  get secondData() {
    return this.instances.juniper.data;
  }

  get refusals() {
    return this.received.filter((each) => each.refusal !== null);
  }

  /** Every access token given out so far is refused from now on. */
  expireTokens() {
    for (const name of names) this.instances[name].tokens.expireAll();
  }

  /** From now on no access token can be renewed; with false they can again. */
  refuseRefresh(refuse = true) {
    for (const name of names) this.instances[name].tokens.refusesRefresh = refuse;
  }

  /** Sends a signalling frame to a signed-in person, and says to how many sockets. */
  signal(username: string, frame: Record<string, unknown>) {
    return names.reduce((sockets, name) => sockets + this.instances[name].signaling.send(username, frame), 0);
  }

  /** Closes the signalling sockets of this person; they may open others. */
  disconnect(username: string, code?: number) {
    for (const name of names) this.instances[name].signaling.disconnect(username, code);
  }

  /** Everything as it was at the start; who was signed in has to sign in again. */
  reset() {
    this.closeSockets();
    this.instances = this.newInstances();
    this.received.length = 0;
    this.frames.length = 0;
    this.faults.clear();
  }

  async stop() {
    this.closeSockets();
    const closed = new Promise((resolve) => this.server.close(resolve));
    this.server.closeAllConnections();
    await closed;
  }

  instance(name: InstanceName): Instance {
    return this.instances[name];
  }

  private newInstances() {
    const instance = (name: InstanceName): Instance => {
      const tokens = new Tokens();
      const data = new PlatformData(name);
      const record = (frame: Frame) => {
        this.frames.push(frame);
        if (frame.refusal !== null) this.log(frameLine(frame));
      };
      const strike = (path: string) => this.faults.strike('FRAME', path);
      const signaling = new Signaling(name, data, tokens, record, strike);
      return { data, tokens, captchas: new Captchas(), signaling };
    };
    return { rosewood: instance('rosewood'), juniper: instance('juniper') };
  }

  private closeSockets() {
    for (const name of names) this.instances[name].signaling.close();
  }

  private urlOf(name: InstanceName) {
    return `http://localhost:${(this.server.address() as AddressInfo).port}/${name}`;
  }
}

export async function startDemoPlatform({ port, log = console.log }: Options): Promise<DemoPlatform> {
  const app = new Hono();
  const server = serve({
    fetch: app.fetch,
    port,
    hostname: 'localhost',
    websocket: { server: new WebSocketServer({ noServer: true }) },
  }) as Server;
  // Clients repeat a request by themselves when a used connection breaks; a dropped answer would not show.
  server.maxRequestsPerSocket = 1;
  const platform = new DemoPlatform(server, log);
  for (const name of names) app.route(`/${name}`, instanceApp(name, platform));
  app.route('/demo', controlApp(platform));
  await new Promise<void>((resolve, reject) => {
    server.once('listening', resolve);
    server.once('error', reject);
  });
  return platform;
}
