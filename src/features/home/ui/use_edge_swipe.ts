import { type PointerEvent, useRef } from 'react';
import { BuildContextExtensions } from '@/core/extensions/build_context_extensions';

/** In design units: where a swipe has to begin, and how far it goes. */
const edge = 20;
const enough = 50;

interface EdgeSwipes {
  onFromLeft: () => void;
  onFromRight: () => void;
}

/** Panels come out of the side of the screen that a finger pulls them from. */
export function useEdgeSwipe({ onFromLeft, onFromRight }: EdgeSwipes) {
  const start = useRef<number | null>(null);
  return {
    onPointerDown({ clientX, currentTarget, isPrimary }: PointerEvent) {
      const fromSide = Math.min(clientX, currentTarget.clientWidth - clientX);
      start.current = isPrimary && fromSide < BuildContextExtensions.getSize(edge) ? clientX : null;
    },
    onPointerMove({ clientX }: PointerEvent) {
      if (start.current === null) return;
      const moved = clientX - start.current;
      if (Math.abs(moved) < BuildContextExtensions.getSize(enough)) return;
      start.current = null;
      if (moved > 0) onFromLeft();
      else onFromRight();
    },
    onPointerUp() {
      start.current = null;
    },
  };
}
