import type { MouseEvent, PointerEvent } from 'react';

/**
 * Counts the moment a finger touches, not a finished click: a finger that trembles off the button or rests on it
 * makes none. The keyboard and screen readers click without touching.
 */
export const onPress = (press: () => void) => ({
  onPointerDown: ({ button }: PointerEvent) => {
    if (button === 0) press();
  },
  onClick: ({ detail }: MouseEvent) => {
    if (detail === 0) press();
  },
});
