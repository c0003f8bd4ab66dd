/**
 * A broadcast stream: every present listener gets every event, after the code that sent it has returned.
 * An event that nobody listens to is lost.
 */
export class EventStream<T> {
  private readonly listeners = new Set<(event: T) => void>();

  /** Answers the function that ends the subscription. */
  listen(listener: (event: T) => void): () => void {
    const own = (event: T) => listener(event);
    this.listeners.add(own);
    return () => this.listeners.delete(own);
  }

  protected get isFollowed() {
    return this.listeners.size > 0;
  }

  add(event: T) {
    for (const listener of [...this.listeners]) {
      queueMicrotask(() => this.listeners.has(listener) && listener(event));
    }
  }
}

/** For somebody who has started several things, and answers one function that ends them. */
export const together =
  (...endings: readonly (() => unknown)[]) =>
  () => {
    for (const end of endings) end();
  };

/** A stream that also knows its current value; it tells changes only. */
export class CurrentStream<T> extends EventStream<T> {
  constructor(private current: T) {
    super();
  }

  get value() {
    return this.current;
  }

  override add(value: T) {
    if (Object.is(value, this.current)) return;
    this.current = value;
    super.add(value);
  }

  /** The first value, present or later, that passes the test. */
  until(test: (value: T) => boolean): Promise<T> {
    if (test(this.current)) return Promise.resolve(this.current);
    return new Promise((resolve) => {
      const stop = this.listen((value) => {
        if (!test(value)) return;
        stop();
        resolve(value);
      });
    });
  }
}

/** Keeps events that nobody listens to for the next listener. */
export class BufferedStream<T> extends EventStream<T> {
  private readonly missed: T[] = [];

  override listen(listener: (event: T) => void): () => void {
    const stop = super.listen(listener);
    for (const event of this.missed.splice(0)) super.add(event);
    return stop;
  }

  override add(event: T) {
    if (this.isFollowed) super.add(event);
    else this.missed.push(event);
  }
}
