/**
 * A browser that is asked for its notifications while one is being shown drops that one. The worker and the pages wait
 * for each other.
 */
export const oneAtATime = <T>(work: () => Promise<T>): Promise<T> =>
  navigator.locks.request('notifications', work) as Promise<T>;
