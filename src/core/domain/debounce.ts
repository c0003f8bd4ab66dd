const pauseMs = 500;

let timer: ReturnType<typeof setTimeout> | undefined;

/** Waits with a search until typing pauses. One search waits at a time, whichever screen it belongs to. */
export const Debounce = {
  start(search: () => void) {
    clearTimeout(timer);
    timer = setTimeout(search, pauseMs);
  },

  /** For the screen that closes. */
  stop() {
    clearTimeout(timer);
  },
};
