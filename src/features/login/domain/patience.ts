/** Whoever starts the application doesn't wait longer for the server than this. */
export const patienceMs = 3000;

/** The answer, or the other value when it takes longer; the work goes on by itself then. */
export const atMost = <T>(ms: number, work: Promise<T>, otherwise: T): Promise<T> =>
  Promise.race([work, new Promise<T>((resolve) => setTimeout(resolve, ms, otherwise))]);
