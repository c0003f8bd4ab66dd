import type { TimerRequest } from './worker_timers';

const timers = new Map<number, ReturnType<typeof setTimeout>>();

self.addEventListener('message', ({ data }: MessageEvent<TimerRequest>) => {
  if ('clear' in data) {
    // One function ends both kinds.
    clearTimeout(timers.get(data.clear));
    timers.delete(data.clear);
    return;
  }
  const { start, ms, repeats } = data;
  const tick = () => {
    if (!repeats) timers.delete(start);
    self.postMessage(start);
  };
  timers.set(start, repeats ? setInterval(tick, ms) : setTimeout(tick, ms));
});
