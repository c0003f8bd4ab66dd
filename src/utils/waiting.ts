const stepMs = 100;

export const pause = (durationMs: number) =>
  new Promise<void>((resolve) => {
    setTimeout(resolve, durationMs);
  });

/** Ends when the test answers false, or the time has run out: then the caller sees for itself. */
export async function waitWhile(test: () => boolean, timeoutMs: number) {
  for (let elapsedMs = 0; test() && elapsedMs <= timeoutMs; elapsedMs += stepMs) await pause(stepMs);
}

/** Like `waitWhile`, but the time begins anew with each sign of life; `heardAt` answers when the last one came. */
export async function waitWhileHeard(test: () => boolean, silenceMs: number, heardAt: () => number) {
  while (test() && Date.now() - heardAt() <= silenceMs) await pause(stepMs);
}

/** The answer of the work, or the other value when it takes longer; the work goes on by itself then. */
export const atMost = <T, Other>(timeoutMs: number, work: Promise<T>, otherwise: Other): Promise<T | Other> =>
  Promise.race([work, pause(timeoutMs).then(() => otherwise)]);
