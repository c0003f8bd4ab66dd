import type { ReactNode } from 'react';
import type { HexColor } from '@/resources/app_colors';
import type { CircleAuthorizedImage } from './authorized_image';

interface FadeTransitionWidgetProps {
  children: ReactNode;
  durationMs: number;
  /** Any easing that styles know. */
  curve?: string;
}

/** Lets its content appear once. */
export const FadeTransitionWidget = ({
  children,
  durationMs,
  curve = 'ease-in-out',
}: FadeTransitionWidgetProps) => (
  <div style={{ animation: `appear ${durationMs}ms ${curve}` }}>{children}</div>
);

/** The swing of a spring that is let go: beyond its end and back, ever less. */
const springAt = (time: number) => 2 ** (-10 * time) * Math.sin(((time - 0.1) * 2 * Math.PI) / 0.4) + 1;
/** Ends exactly where it began. */
const shakeAt = (time: number) => (time === 1 ? 0 : Math.sin(springAt(time) * 2 * Math.PI));
const steps = 70;
const shaking = `linear(${Array.from({ length: steps + 1 }, (_, step) => shakeAt(step / steps).toFixed(3))})`;

interface ShakeTransitionWidgetProps {
  children: ReactNode;
  durationMs?: number;
  /** The widest swing, in pixels. */
  amplitude?: number;
}

/** Shakes its content sideways once; with another key it does so again. */
export const ShakeTransitionWidget = ({
  children,
  durationMs = 700,
  amplitude = 50,
}: ShakeTransitionWidgetProps) => (
  <div style={{ animation: `shake ${durationMs}ms ${shaking}`, ['--amplitude' as string]: `${amplitude}px` }}>
    {children}
  </div>
);

const rings = [4, 3, 2, 1];

interface RippleEffectWidgetProps {
  periodMs?: number;
  /** In pixels: how much wider each ring is than the one within it, and the edge of the whole. */
  innerSize?: number;
  outerSize?: number;
  child: React.ReactElement<Parameters<typeof CircleAuthorizedImage>[0]>;
  color: HexColor;
  shape?: 'circle' | 'rectangle';
}

/** Waves that go out from a picture for as long as somebody waits for an answer. */
export function RippleEffectWidget(props: RippleEffectWidgetProps) {
  const { periodMs = 2000, innerSize = 70, outerSize = 300, child, color, shape = 'circle' } = props;
  return (
    <div className="relative grid place-items-center" style={{ width: outerSize, height: outerSize }}>
      {rings.map((ring) => (
        <span
          key={ring}
          className={`absolute opacity-0 ${shape === 'circle' ? 'rounded-full' : ''}`}
          style={{
            width: innerSize * ring,
            height: innerSize * ring,
            background: color.withOpacity(1).css,
            animation: `ripple ${periodMs}ms linear infinite`,
          }}
        />
      ))}
      <div className="relative">{child}</div>
    </div>
  );
}
