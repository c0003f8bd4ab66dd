export type TimerRequest = { start: number; ms: number; repeats: boolean } | { clear: number };

type Callback = (...values: unknown[]) => void;

/** The browser's own numbers stay far below. */
const firstNumber = 1_000_000_000;

/**
 * Timers of a hidden page slow down to one tick a minute, those of a worker don't: from now on a worker keeps this
 * page's time. When it can't, nothing here happens any more.
 */
export function keepTimeInWorker(onFailure = () => {}) {
  const worker = new Worker(new URL('./timer.worker.ts', import.meta.url), { type: 'module' });
  worker.onerror = onFailure;
  const waiting = new Map<number, { run: () => void; repeats: boolean }>();
  const clearOwn = self.clearTimeout;
  const send = (request: TimerRequest) => worker.postMessage(request);
  let last = firstNumber;

  const starter =
    (repeats: boolean) =>
    (callback: Callback, ms = 0, ...values: unknown[]) => {
      last += 1;
      waiting.set(last, { run: () => callback(...values), repeats });
      send({ start: last, ms, repeats });
      return last;
    };

  function clear(timer?: number) {
    if (timer === undefined) return;
    if (timer <= firstNumber) clearOwn(timer);
    else if (waiting.delete(timer)) send({ clear: timer });
  }

  worker.onmessage = ({ data: timer }: MessageEvent<number>) => {
    const timed = waiting.get(timer);
    if (!timed?.repeats) waiting.delete(timer);
    timed?.run();
  };
  Object.assign(self, {
    setTimeout: starter(false),
    setInterval: starter(true),
    clearTimeout: clear,
    clearInterval: clear,
  });
}
