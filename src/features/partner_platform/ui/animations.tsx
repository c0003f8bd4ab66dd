import { AppImage } from '@/core/ui/app_image';

const waves = [0, 1, 2];

/** Waves that go out from a Bluetooth sign while devices are looked for. */
export const ScanningAnimation = ({ isMoving }: { isMoving: boolean }) => (
  <div className="relative grid size-140 shrink-0 place-items-center" aria-hidden="true">
    {waves.map((wave) => (
      <span
        key={wave}
        className="absolute size-full rounded-140 bg-main-blue/30 opacity-0"
        style={isMoving ? { animation: `ripple 2400ms ${wave * 800}ms linear infinite` } : undefined}
      />
    ))}
    <span className="relative grid size-72 place-items-center rounded-72 bg-readable-blue text-white">
      <AppImage asset="assets/images/bluetooth.svg" className="size-40" />
    </span>
  </div>
);

/** A circle and a check mark that draw themselves once. */
export const SuccessAnimation = ({ onEnd }: { onEnd: () => void }) => (
  <svg
    className="size-120 fill-none stroke-4 stroke-good-green [stroke-linecap:round] [stroke-linejoin:round]"
    viewBox="0 0 52 52"
    aria-hidden="true"
  >
    <circle
      cx="26"
      cy="26"
      r="23"
      pathLength="1"
      className="animate-[draw_500ms_ease-out]"
      strokeDasharray="1"
    />
    <path
      d="M15 27l8 8 15-17"
      pathLength="1"
      strokeDasharray="1"
      className="animate-[draw_400ms_400ms_ease-out_both]"
      onAnimationEnd={onEnd}
    />
  </svg>
);
