import { useCallback, useRef } from 'react';

/** For the `ref` of a list that gives way to a spinner while it loads: it comes back where it stood. */
export function useKeptScroll() {
  const top = useRef(0);
  return useCallback((list: HTMLElement | null) => {
    if (!list) return;
    list.scrollTop = top.current;
    return () => {
      top.current = list.scrollTop;
    };
  }, []);
}
