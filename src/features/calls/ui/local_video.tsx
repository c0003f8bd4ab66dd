import { type PointerEvent, useRef, useState } from 'react';
import { BuildContextExtensions } from '@/core/extensions/build_context_extensions';
import { VideoView } from '@/core/ui/video_view';

/** In design units. */
const margin = 20;

/** The person's own picture, which can be drawn aside when it hides something. */
export function LocalVideo({ stream }: { stream: MediaStream }) {
  const [{ x, y }, setOffset] = useState({ x: 0, y: 0 });
  const frame = useRef<HTMLDivElement>(null);
  const start = useRef<{ x: number; y: number } | null>(null);

  /** It never leaves the screen. */
  function moveTo({ clientX, clientY }: PointerEvent) {
    if (!start.current) return;
    const room = frame.current!.offsetParent!;
    const { offsetLeft, offsetTop, offsetWidth, offsetHeight } = frame.current!;
    const between = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);
    setOffset({
      x: between(clientX - start.current.x, -offsetLeft, room.clientWidth - offsetWidth - offsetLeft),
      y: between(clientY - start.current.y, -offsetTop, room.clientHeight - offsetHeight - offsetTop),
    });
  }

  return (
    <div
      ref={frame}
      className="absolute top-50 h-200 w-120 touch-none overflow-hidden rounded-10 bg-dark-blue shadow-md landscape:h-100"
      style={{
        right: BuildContextExtensions.getSize(margin),
        transform: `translate(${x}px, ${y}px)`,
      }}
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        start.current = { x: event.clientX - x, y: event.clientY - y };
      }}
      onPointerMove={moveTo}
      onPointerUp={() => {
        start.current = null;
      }}
    >
      <VideoView stream={stream} fit="object-cover" testId="local_video" />
    </div>
  );
}
