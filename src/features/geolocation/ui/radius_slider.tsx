import { useLocalizations } from '@/core/domain/use_controller';
import type { GeofenceDraft } from '../domain/geofence_draft';

const smallest = 50;
const largest = 6000;
const steps = 100;

/** Sets how far a circle reaches. A radius beyond the slider's ends stays until the slider is moved. */
export function RadiusSlider({ draft }: { draft: GeofenceDraft }) {
  const texts = useLocalizations();
  const name = texts.text('geofenceScreen.adjustRadius');
  const radius = `${Math.round(draft.radius)} ${texts.text('geofenceScreen.meters')}`;
  return (
    <div>
      <p className="flex justify-between gap-8">
        <span>{name}</span>
        <span className="whitespace-nowrap font-bold text-readable-blue">{radius}</span>
      </p>
      <input
        className="h-48 w-full accent-readable-blue"
        type="range"
        min={smallest}
        max={largest}
        step={(largest - smallest) / steps}
        value={draft.radius}
        aria-label={name}
        aria-valuetext={radius}
        onChange={({ currentTarget }) => draft.setRadius(Number(currentTarget.value))}
      />
    </div>
  );
}
