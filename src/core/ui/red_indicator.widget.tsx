import { AppImage } from './app_image';

/** Digits are little more than half as wide as high: all of them fit into the circle. */
const fontSizeFor = (count: string) => Math.min(14, 33 / count.length);

/** A counter that points to what it counts. */
export function RedIndicatorWidget({ count }: { count: string }) {
  return (
    <span className="relative mr-20 inline-block h-22 w-28 shrink-0 text-alert">
      <AppImage
        asset="assets/images/red-indicator.svg"
        className="absolute inset-y-0 right-[7%] my-auto h-12 w-6"
      />
      <span
        className="absolute left-0 grid size-22 place-items-center rounded-22 bg-alert font-bold text-white leading-none"
        style={{ fontSize: `calc(var(--unit) * ${fontSizeFor(count)})` }}
      >
        {count}
      </span>
    </span>
  );
}
