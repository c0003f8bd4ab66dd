import { vi } from 'vitest';

// Before a test simulates the clock.
const realTimeout = setTimeout;

/** Lets simulated time pass, and the server and the disk answer. */
export async function pass(seconds: number, step = 0.25) {
  for (let passed = 0; passed < seconds; passed += step) {
    await vi.advanceTimersByTimeAsync(step * 1000);
    for (let turn = 0; turn < 5; turn += 1) await new Promise((resolve) => setImmediate(resolve));
  }
}

export async function until(test: () => boolean, seconds = 60) {
  for (let passed = 0; !test(); passed += 0.25) {
    if (passed >= seconds) throw new Error(`This did not happen within ${seconds} s: ${test}`);
    await pass(0.25);
    // On a busy machine the server is slower than the simulated clock.
    await new Promise((resolve) => realTimeout(resolve, 3));
  }
}
