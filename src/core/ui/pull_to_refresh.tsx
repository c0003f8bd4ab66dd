import { type PointerEvent, type ReactNode, type Ref, useRef, useState } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { BuildContextExtensions } from '../extensions/build_context_extensions';
import { AppImage } from './app_image';

/** In design units: how far the finger goes until letting go refreshes. */
const enough = 72;
/** Less is a tap with a trembling hand. */
const slightest = 8;

interface PullToRefreshProps {
  onRefresh: () => void;
  children: ReactNode;
  /** The element that scrolls, for a list that draws only what is seen. */
  scroller?: Ref<HTMLDivElement>;
}

/** A list that is loaded anew when it is pulled down from its top, by finger or mouse. The keyboard finds a button. */
export function PullToRefresh({ onRefresh, children, scroller }: PullToRefreshProps) {
  const texts = useLocalizations();
  const [isAtTop, setAtTop] = useState(true);
  const { distance, handlers } = usePull(isAtTop, onRefresh);
  return (
    <div
      ref={scroller}
      className="relative h-full overflow-y-auto overscroll-contain"
      onScroll={({ currentTarget }) => setAtTop(currentTarget.scrollTop <= 0)}
    >
      <button
        type="button"
        className="sr-only focus-visible:not-sr-only focus-visible:w-full focus-visible:p-12 focus-visible:font-semibold focus-visible:text-readable-blue"
        onClick={onRefresh}
      >
        {texts.text('homeScreen.refresh')}
      </button>
      {distance > 0 && <Arrow distance={distance} />}
      <div
        className={`min-h-full touch-pinch-zoom ${isAtTop ? 'touch-pan-down' : 'touch-pan-y'} ${distance > 0 ? 'select-none' : ''}`}
        {...handlers}
      >
        {children}
      </div>
    </div>
  );
}

/** Comes down with the finger, and is dark as soon as that is enough. */
const Arrow = ({ distance }: { distance: number }) => (
  <span
    className={`absolute inset-x-0 top-0 z-10 mx-auto grid size-40 place-items-center rounded-40 bg-white shadow-md ${distance < enough ? 'text-main-blue/60' : 'text-readable-blue'}`}
    style={{
      transform: `translateY(calc(var(--unit) * ${Math.min(distance, enough) - 40})) rotate(${distance * 3}deg)`,
    }}
  >
    <AppImage asset="assets/images/reload.svg" className="size-24" />
  </span>
);

function usePull(isAtTop: boolean, onRefresh: () => void) {
  const [distance, setDistance] = useState(0);
  const start = useRef<number | null>(null);
  const pulledBy = ({ clientY }: PointerEvent) =>
    (clientY - (start.current ?? clientY)) / BuildContextExtensions.getSize(1);
  const end = () => {
    start.current = null;
    setDistance(0);
  };
  return {
    distance,
    handlers: {
      onPointerDown({ isPrimary, button, clientY }: PointerEvent) {
        if (isAtTop && isPrimary && button === 0) start.current = clientY;
      },
      onPointerMove(event: PointerEvent) {
        // A mouse may have let go elsewhere.
        if (event.buttons === 0) return end();
        const pulled = pulledBy(event);
        if (distance === 0 && pulled < slightest) return;
        // What lies under the finger is not tapped.
        event.currentTarget.setPointerCapture(event.pointerId);
        setDistance(Math.max(pulled, 0));
      },
      onPointerUp(event: PointerEvent) {
        if (pulledBy(event) >= enough) onRefresh();
        end();
      },
      // The browser has taken the movement for a scroll.
      onPointerCancel: end,
    },
  };
}
