import { rootNavigator } from './navigator';

/** So soon after a touch, and so near to it, comes the second one of a trembling hand. */
const secondTouchMs = 500;
const secondTouchDistance = 48;

/** What a finger has touched, and on which screen. */
interface Touch {
  id: number;
  x: number;
  y: number;
  /** When the finger was lifted; until then, when it came down. */
  time: number;
  pressed: Element | null;
  entries: typeof rootNavigator.entries;
}

const isGone = ({ pressed, entries }: Touch) =>
  entries !== rootNavigator.entries || pressed?.isConnected === false;

/** The whole button, for its icon can be another one after each tap. */
const pressedBy = ({ target }: Event) =>
  target instanceof Element ? target.closest('button, a, label, input, select, textarea') : null;

function ignore(event: Event) {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/**
 * A trembling hand touches twice: the second touch never presses what has just opened in the place of what the first has
 * pressed. A mouse, the keyboard and screen readers press what they mean. Answers the function that ends this.
 */
export function ignoreSecondTouches(): () => void {
  // A slow phone can report a finger before it has told of the last one's click.
  let touches: readonly Touch[] = [];

  const onDown = (event: PointerEvent) => {
    if (event.pointerType !== 'touch') return;
    const { pointerId: id, clientX: x, clientY: y, timeStamp: time } = event;
    const last = touches.at(-1);
    const isSecond =
      last && time - last.time < secondTouchMs && Math.hypot(x - last.x, y - last.y) < secondTouchDistance;
    const isMisplaced = isSecond && isGone(last);
    // A third touch was meant for the same as the second.
    const { pressed, entries } = isMisplaced
      ? last
      : { pressed: pressedBy(event), entries: rootNavigator.entries };
    touches = [...touches.slice(-2), { id, x, y, time, pressed, entries }];
    if (isMisplaced) ignore(event);
  };
  const onUp = ({ pointerId, timeStamp }: PointerEvent) => {
    const touch = touches.find(({ id }) => id === pointerId);
    if (touch) touch.time = timeStamp;
  };
  const onClick = (event: MouseEvent) => {
    const touch = touches.find(({ id }) => id === (event as PointerEvent).pointerId);
    if (touch && isGone(touch)) ignore(event);
  };

  const ending = new AbortController();
  const options = { capture: true, signal: ending.signal };
  document.addEventListener('pointerdown', onDown, options);
  document.addEventListener('pointerup', onUp, options);
  document.addEventListener('click', onClick, options);
  return () => ending.abort();
}
