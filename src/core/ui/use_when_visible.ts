import { type RefObject, useEffect, useRef } from 'react';

interface Options {
  /** Counts already when the element is this near, in pixels. */
  margin?: number;
}

/** Calls back whenever the element comes into view. Another key on the element lets it come into view anew. */
export function useWhenVisible<E extends Element>(
  onVisible: () => void,
  { margin = 0 }: Options = {},
): RefObject<E | null> {
  const element = useRef<E>(null);
  const latest = useRef(onVisible);
  latest.current = onVisible;
  useEffect(() => {
    const observer = new IntersectionObserver(
      ([{ isIntersecting }]) => isIntersecting && latest.current(),
      // The margin is the scrolling list's, not the page's.
      { root: scrollerOf(element.current!), rootMargin: `${margin}px` },
    );
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [margin]);
  return element;
}

function scrollerOf(element: Element): Element | null {
  const { parentElement } = element;
  if (!parentElement) return null;
  return getComputedStyle(parentElement).overflowY === 'auto' ? parentElement : scrollerOf(parentElement);
}
