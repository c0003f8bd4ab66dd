import 'leaflet/dist/leaflet.css';
import { Control, Map as LeafletMap, type LeafletMouseEvent } from 'leaflet';
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { RoundButton } from '@/core/ui/round_button';
import { LatLngModel } from '@/models/geofence.model';
import type { MapTilesModel, MapType } from '../domain/map_type';
import { MapBackground } from './map_background';
import { MapContext } from './map_context';

interface MapViewProps {
  /** What lies in the middle. The map follows it when it moves. */
  center: LatLngModel;
  zoom: number;
  /** The person works on the map: it must not move away from under their finger, and follows when they are done. */
  isHeld?: boolean;
  type: MapType;
  tiles: MapTilesModel | null;
  onTap?: (point: LatLngModel) => void;
  /** `MapPin` and `MapArea`. */
  children: ReactNode;
}

/** A map that fills its place. */
export function MapView({ center, zoom, isHeld = false, type, tiles, onTap, children }: MapViewProps) {
  const frame = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<LeafletMap | null>(null);

  const create = useEffectEvent(() => {
    const options = { zoomControl: false, attributionControl: false, zoomSnap: 0.5, worldCopyJump: true };
    // Two corners that lie close together are no double tap.
    const created = new LeafletMap(frame.current!, { ...options, doubleClickZoom: false });
    created.setView([center.lat, center.lng], zoom);
    new Control.Scale({ imperial: false }).addTo(created);
    created.on('click', ({ latlng }: LeafletMouseEvent) => tap(LatLngModel.onMap(latlng.lat, latlng.lng)));
    return created;
  });
  const tap = useEffectEvent((point: LatLngModel) => onTap?.(point));
  useLayoutEffect(() => {
    const created = create();
    const sizes = new ResizeObserver(() => created.invalidateSize());
    sizes.observe(frame.current!);
    setMap(created);
    return () => {
      sizes.disconnect();
      created.remove();
    };
  }, []);

  const followed = useRef(center);
  useEffect(() => {
    if (!map || isHeld || center.equals(followed.current)) return;
    followed.current = center;
    // What stood below the map while it was held has gone: the middle lies elsewhere now.
    map.invalidateSize().setView([center.lat, center.lng], zoom, { animate: true });
  }, [map, isHeld, center, zoom]);

  return (
    <div className="relative isolate h-full w-full overflow-hidden">
      <div ref={frame} className="absolute inset-0 [&_.leaflet-bottom]:bottom-20!" />
      {map && (
        <MapContext value={map}>
          <MapBackground type={type} tiles={tiles} />
          {children}
          <ZoomButtons map={map} />
        </MapContext>
      )}
    </div>
  );
}

function ZoomButtons({ map }: { map: LeafletMap }) {
  const texts = useLocalizations();
  const colors = 'bg-white text-dark-blue shadow-md';
  return (
    <div className="absolute right-12 bottom-32 z-1000 flex flex-col gap-8">
      <RoundButton
        asset="assets/images/add.svg"
        label={texts.text('geofenceScreen.zoomIn')}
        colors={colors}
        onTap={() => map.zoomIn(1)}
      />
      <RoundButton
        asset="assets/images/zoom-out.svg"
        label={texts.text('geofenceScreen.zoomOut')}
        colors={colors}
        onTap={() => map.zoomOut(1)}
      />
    </div>
  );
}
