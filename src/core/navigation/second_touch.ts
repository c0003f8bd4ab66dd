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
  /** What the touch was for. */
  offer: string;
  entries: typeof rootNavigator.entries;
  isIgnored: boolean;
}

const isGone = ({ pressed, entries }: Touch) =>
  entries !== rootNavigator.entries || pressed?.isConnected === false;

/** The whole button, for its icon can be another one after each tap. */
const pressedBy = ({ target }: Event) =>
  target instanceof Element ? target.closest('button, a, label, input, select, textarea') : null;

/** The same button can switch off next what it has just switched on: its words, its state or its tick tell. */
function offerOf(pressed: Element | null) {
  if (!pressed) return '';
  const isTicked = pressed.matches(':checked, :has(:checked)');
  return `${pressed.ariaLabel ?? pressed.textContent} ${pressed.ariaPressed} ${isTicked}`;
}

function ignore(event: Event) {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/**
 * A trembling hand touches twice: the second touch neither presses what has just opened in the place of what the first has
 * pressed, nor takes back what the first has done. A mouse, the keyboard and screen readers press what they mean. Answers
 * the function that ends this.
 */
export function ignoreSecondTouches(): () => void {
  // A slow phone can report a finger before it has told of the last one's click.
  let touches: readonly Touch[] = [];

  const onDown = (event: PointerEvent) => {
    if (event.pointerType !== 'touch') return;
    const { pointerId: id, clientX: x, clientY: y, timeStamp: time } = event;
    const last = touches.at(-1);
    const pressed = pressedBy(event);
    const offer = offerOf(pressed);
    const isSecond =
      last && time - last.time < secondTouchMs && Math.hypot(x - last.x, y - last.y) < secondTouchDistance;
    const isIgnored = Boolean(
      isSecond && (isGone(last) || (pressed === last.pressed && offer !== last.offer)),
    );
    // A third touch was meant for the same as the second.
    const meant = isSecond && isIgnored ? last : { pressed, offer, entries: rootNavigator.entries };
    touches = [...touches.slice(-2), { ...meant, id, x, y, time, isIgnored }];
    if (isIgnored) ignore(event);
  };
  const onUp = ({ pointerId, timeStamp }: PointerEvent) => {
    const touch = touches.find(({ id }) => id === pointerId);
    if (touch) touch.time = timeStamp;
  };
  const onClick = (event: MouseEvent) => {
    const touch = touches.find(({ id }) => id === (event as PointerEvent).pointerId);
    if (touch && (touch.isIgnored || isGone(touch))) ignore(event);
  };

  const ending = new AbortController();
  const options = { capture: true, signal: ending.signal };
  document.addEventListener('pointerdown', onDown, options);
  document.addEventListener('pointerup', onUp, options);
  document.addEventListener('click', onClick, options);
  return () => ending.abort();
}
