/**
 * What goes wrong with a request on its way to the platform or back. A socket that is to open is one too, and so is
 * what a chat asks for: its path is "/signaling/get_messages".
 */
export interface Fault {
  /** The answer comes this much later. */
  delayMs?: number;
  /** This status is the answer, with this body, and no work is done. */
  status?: number;
  body?: unknown;
  /** The connection closes without an answer: before the work, or once it is done. */
  drop?: 'before' | 'after';
  /** Only requests to this path are struck; "*" stands for any characters. */
  path?: string;
  method?: string;
  /** How many requests are struck; without it, all until the faults are cleared. */
  times?: number;
}

const matches = (pattern: string, path: string) => {
  const literal = pattern.split('*').map((part) => part.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'));
  return new RegExp(`^${literal.join('.*')}$`).test(path);
};

export class Faults {
  private faults: Fault[] = [];

  add(fault: Fault) {
    this.faults.push({ ...fault });
  }

  clear() {
    this.faults = [];
  }

  list(): readonly Fault[] {
    return this.faults;
  }

  /** Everything that strikes this request, in one; counts it. */
  strike(method: string, path: string): Fault {
    const struck = this.faults.filter(
      (fault) => (!fault.path || matches(fault.path, path)) && (!fault.method || fault.method === method),
    );
    for (const fault of struck) if (fault.times !== undefined) fault.times--;
    this.faults = this.faults.filter((fault) => fault.times !== 0);
    return Object.assign({}, ...struck);
  }
}
