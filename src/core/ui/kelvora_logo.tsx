import { AppImage } from './app_image';

/** The width is in design units. */
export function KelvoraLogo({ width }: { width: number }) {
  return (
    <div className="aspect-[376/100] min-h-0" style={{ width: `calc(var(--unit) * ${width})` }}>
      <AppImage asset="assets/images/logo-kelvora.png" className="size-full" label="Kelvora" />
    </div>
  );
}
