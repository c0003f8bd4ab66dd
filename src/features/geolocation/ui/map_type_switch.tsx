import { useLocalizations } from '@/core/domain/use_controller';
import * as Utils from '@/utils/utils';
import type { MapType } from '../domain/map_type';
import type { PatientGeolocationController } from '../domain/patient_geolocation.controller';

const names = { normal: 'geofenceScreen.typeNormal', satellite: 'geofenceScreen.typeSatelite' } as const;

/** Between the drawn map and the picture from above. */
export function MapTypeSwitch({ controller }: { controller: PatientGeolocationController }) {
  const texts = useLocalizations();
  return (
    <div className="absolute top-12 left-12 flex h-48 overflow-hidden rounded-24 bg-white px-4 shadow-md">
      {(Object.keys(names) as MapType[]).map((type) => (
        <button
          key={type}
          type="button"
          className={`px-12 ${type === controller.mapType ? 'font-semibold text-black' : 'text-dark-blue/60'}`}
          aria-pressed={type === controller.mapType}
          onClick={() => void controller.setMapType(type).catch(Utils.logFailure)}
        >
          {texts.text(names[type])}
        </button>
      ))}
    </div>
  );
}
