const stepMs = 100;

/** Ends when the test answers false, or the time has run out: then the caller sees for itself. */
export async function waitWhile(test: () => boolean, timeoutMs: number) {
  for (let elapsedMs = 0; test() && elapsedMs <= timeoutMs; elapsedMs += stepMs) {
    await new Promise((resolve) => setTimeout(resolve, stepMs));
  }
}
