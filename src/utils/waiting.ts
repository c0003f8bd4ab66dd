const stepMs = 100;

/** Ends when the test answers false, or the time has run out: then the caller sees for itself. */
export async function waitWhile(test: () => boolean, timeoutMs: number) {
  for (let elapsedMs = 0; test() && elapsedMs <= timeoutMs; elapsedMs += stepMs) {
    await new Promise((resolve) => setTimeout(resolve, stepMs));
  }
}

/** The answer of the work, or the other value when it takes longer; the work goes on by itself then. */
export const atMost = <T, Other>(timeoutMs: number, work: Promise<T>, otherwise: Other): Promise<T | Other> =>
  Promise.race([work, new Promise<Other>((resolve) => setTimeout(resolve, timeoutMs, otherwise))]);
