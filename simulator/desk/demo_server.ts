import { ChangeNotifier } from '@/core/domain/change_notifier';
import { relayedHttp } from '@/platform/http/relayed_http';

export interface ServerInstance {
  name: string;
  url: string;
}

export interface DemoPerson {
  name: string;
  username: string;
  password: string;
  profile: string;
  special: string;
  instance: string;
}

/** A request as the demo platform recorded it. */
export interface RecordedRequest {
  time: string;
  method: string;
  path: string;
  user: string | null;
  fields: Record<string, unknown>;
  status: number | null;
  refusal: string | null;
}

export interface ServerFault {
  delayMs?: number;
  status?: number;
  drop?: 'before' | 'after';
}

const timeoutMs = 5000;

/** The demo platform's control paths, reached through the host as the application reaches the platform. */
export class DemoServer extends ChangeNotifier {
  instances: readonly ServerInstance[] = [];
  people: readonly DemoPerson[] = [];
  record: readonly RecordedRequest[] = [];
  /** Whether signed-in people have to sign in again once their token has expired. */
  refusesRenewals = false;
  /** What goes wrong there now. */
  faults: readonly ServerFault[] = [];
  /** Why nothing can be shown; null when all is well. */
  problem: string | null = 'Looking for the demo platform …';

  /** Resolves when it is known who and what is there. */
  readonly found = this.find();

  private async find() {
    const config = await fetch('/remote-config.json').then((answer) => answer.json());
    this.instances = JSON.parse(config.instances ?? '[]');
    await this.attempt(async () => {
      this.people = await this.ask('GET', 'people');
    });
    await this.refresh();
  }

  person(username: string): DemoPerson {
    const person = this.people.find((each) => each.username === username);
    if (!person) throw new Error(`The demo platform knows no ${username}. ${this.problem ?? ''}`);
    return person;
  }

  instanceOf(person: DemoPerson) {
    return this.instances.find(({ url }) => url.endsWith(`/${person.instance}`)) ?? this.instances[0];
  }

  refresh() {
    return this.attempt(async () => {
      this.record = (await this.ask('GET', 'record')).received;
      this.faults = await this.ask('GET', 'faults');
    });
  }

  refuseRenewals(refuse: boolean) {
    this.refusesRenewals = refuse;
    return this.control('refresh', { refuse });
  }

  reset() {
    this.refusesRenewals = false;
    return this.control('reset');
  }

  /** The push messages that have been sent to these phones since the last time. */
  async takePushes(tokens: readonly string[]): Promise<{ token: string; data: Record<string, string> }[]> {
    return this.problem === null && tokens.length > 0 ? this.ask('POST', 'pushes', { tokens }) : [];
  }

  /** Posts to one of the control paths, such as "expire" or "faults". */
  async control(path: string, body: unknown = {}, method = 'POST') {
    await this.attempt(() => this.ask(method, path, body));
    await this.refresh();
  }

  private async attempt(work: () => Promise<unknown>) {
    try {
      await work();
      this.problem = null;
    } catch (error) {
      this.problem = `The demo platform can't be reached: ${error instanceof Error ? error.message : error}`;
    }
    this.notifyListeners();
  }

  private async ask(method: string, path: string, body?: unknown) {
    if (!this.instances.length) throw new Error('the host knows no server instance');
    const { status, body: answer } = await relayedHttp.send({
      method,
      url: `${new URL(this.instances[0].url).origin}/demo/${path}`,
      headers: { 'content-type': 'application/json' },
      body: body === undefined ? undefined : JSON.stringify(body),
      timeoutMs,
      fingerprints: [],
    });
    const text = new TextDecoder().decode(answer);
    if (status >= 400) throw new Error(`${path} answered ${status} ${text}`);
    return text ? JSON.parse(text) : null;
  }
}
