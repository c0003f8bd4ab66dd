import { type PointerEvent, useRef } from 'react';
import { BuildContextExtensions } from '../extensions/build_context_extensions';

/** In design units: less is a touch with a trembling hand. */
const shortestSwipe = 40;

interface Swipes {
  /** To the left. */
  onForward: () => void;
  /** To the right. */
  onBack: () => void;
}

/** Handlers for an element that turns pages sideways. Give it the class `touch-pan-y`, so that it still scrolls. */
export function useSwipe({ onForward, onBack }: Swipes) {
  const start = useRef<number | null>(null);
  return {
    onPointerDown({ clientX }: PointerEvent) {
      start.current = clientX;
    },
    onPointerUp({ clientX }: PointerEvent) {
      const moved = clientX - (start.current ?? clientX);
      start.current = null;
      if (Math.abs(moved) < BuildContextExtensions.getSize(shortestSwipe)) return;
      if (moved < 0) onForward();
      else onBack();
    },
  };
}
