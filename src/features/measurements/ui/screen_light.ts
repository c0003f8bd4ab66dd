import { sessionLifecycle } from '@/core/listeners/lifecycle.listener';
import { together } from '@/utils/event_stream';
import { keepScreenOn } from '@/utils/keep_screen_on';
import type { AddMeasurementController } from '../domain/add_measurement.controller';

const patienceMs = 10 * 60_000;
const lookEveryMs = 5000;

/**
 * Keeps the screen lit, since measuring takes minutes without a touch. Where nobody measures any more, it may sleep: by
 * the morning the battery would be empty, and no reminder nor call would come. Answers the function that ends this.
 */
export function keepLitWhileMeasuring({ deviceReader, readings }: AddMeasurementController): () => void {
  let usedAt = 0;
  let letSleep: (() => void) | null = null;
  function look() {
    const isInUse =
      performance.now() - usedAt < patienceMs || deviceReader.currentDeviceState === 'connected';
    if (isInUse) {
      letSleep ??= keepScreenOn();
    } else {
      letSleep?.();
      letSleep = null;
    }
  }
  function onUse() {
    usedAt = performance.now();
    look();
  }
  onUse();
  const timer = setInterval(look, lookEveryMs);
  const touches = new AbortController();
  for (const type of ['pointerdown', 'keydown']) {
    document.addEventListener(type, onUse, { capture: true, signal: touches.signal });
  }
  return together(
    () => clearInterval(timer),
    () => touches.abort(),
    readings.arrivals.listen(onUse),
    sessionLifecycle.listen((state) => state === 'resumed' && onUse()),
    () => letSleep?.(),
  );
}
