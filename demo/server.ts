import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { serve } from '@hono/node-server';
import { Hono } from 'hono';
import { PlatformData } from './data/platform_data';
import { type Fault, Faults } from './faults';
import type { InstanceName } from './people';
import { Captchas } from './platform/captcha';
import { instanceApp } from './platform/instance_app';
import type { Instance } from './platform/route';
import { Tokens } from './platform/tokens';
import { line, type Received } from './record';

export { type DemoPerson, people } from './people';

interface Options {
  /** 0 for any free port. */
  port: number;
  /** Takes one line for each refused request; the console without it. */
  log?: (line: string) => void;
}

const names: readonly InstanceName[] = ['rosewood', 'juniper'];

const newInstance = (name: InstanceName): Instance => ({
  data: new PlatformData(name),
  tokens: new Tokens(),
  captchas: new Captchas(),
});

const newInstances = () => ({ rosewood: newInstance('rosewood'), juniper: newInstance('juniper') });

/** The demo platform while it runs, with all that a test or the simulator's panel may do to it. */
export class DemoPlatform {
  readonly faults = new Faults();
  /** Every request since the start or the last reset. */
  readonly received: Received[] = [];
  private instances = newInstances();

  constructor(
    private readonly server: Server,
    private readonly log: (line: string) => void,
  ) {}

  get port() {
    return (this.server.address() as AddressInfo).port;
  }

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

  fail(fault: Fault) {
    this.faults.add(fault);
  }

  expireTokens() {
    for (const name of names) this.instances[name].tokens.expireAll();
  }

  /** From now on no access token can be renewed, or again each of them. */
  refuseRefresh(refuse = true) {
    for (const name of names) this.instances[name].tokens.refusesRefresh = refuse;
  }

  /** Everything as it was at the start; who was signed in has to sign in again. */
  reset() {
    this.instances = newInstances();
    this.received.length = 0;
    this.faults.clear();
  }

  instance(name: InstanceName) {
    return this.instances[name];
  }

  record(received: Received) {
    this.received.push(received);
    if (received.refusal !== null) this.log(line(received));
  }

  async stop() {
    this.server.closeAllConnections();
    await new Promise((resolve) => this.server.close(resolve));
  }

  private urlOf(name: InstanceName) {
    return `http://localhost:${this.port}/${name}`;
  }
}

export async function startDemoPlatform({ port, log = console.log }: Options): Promise<DemoPlatform> {
  const app = new Hono();
  const server = serve({ fetch: app.fetch, port, hostname: 'localhost' }) as Server;
  // Clients repeat a request by themselves when a used connection breaks; a dropped answer would not show.
  server.maxRequestsPerSocket = 1;
  const platform = new DemoPlatform(server, log);
  for (const name of names) {
    const instance = () => platform.instance(name);
    app.route(
      `/${name}`,
      instanceApp(name, instance, platform.faults, (received) => platform.record(received)),
    );
  }
  await new Promise<void>((resolve, reject) => {
    server.once('listening', resolve);
    server.once('error', reject);
  });
  return platform;
}
