import { DivIcon, Marker } from 'leaflet';
import { useEffect, useEffectEvent, useState } from 'react';
import { createPortal } from 'react-dom';
import { BuildContextExtensions } from '@/core/extensions/build_context_extensions';
import { AppImage } from '@/core/ui/app_image';
import { LatLngModel } from '@/models/geofence.model';
import { useMap } from './map_context';

interface MapPinProps {
  point: LatLngModel;
  /** As a class. */
  color: string;
  label?: string;
  /** Without it, and without `onMoved`, the map gets the taps. */
  onTap?: () => void;
  /** It can be dragged; receives where it was let go. */
  onMoved?: (point: LatLngModel) => void;
}

/** A pin whose point is on the map. */
export function MapPin({ point, color, label, onTap, onMoved }: MapPinProps) {
  const map = useMap();
  const [picture] = useState(() => document.createElement('div'));
  const [marker, setMarker] = useState<Marker | null>(null);
  const isDraggable = onMoved !== undefined;
  const isTouchable = isDraggable || onTap !== undefined;
  const tap = useEffectEvent(() => onTap?.());
  const move = useEffectEvent(({ lat, lng }: { lat: number; lng: number }) =>
    onMoved?.(LatLngModel.onMap(lat, lng)),
  );

  useEffect(() => {
    const size = BuildContextExtensions.getSize(44);
    const icon = new DivIcon({
      html: picture,
      className: '',
      iconSize: [size, size],
      // The picture ends a little below its pin.
      iconAnchor: [size / 2, size * 0.94],
    });
    const created = new Marker([0, 0], { icon, interactive: isTouchable, draggable: isDraggable });
    created.on('click', () => tap());
    created.on('dragend', () => move(created.getLatLng()));
    setMarker(created);
    return () => {
      created.remove();
    };
  }, [picture, isTouchable, isDraggable]);

  useEffect(() => {
    marker?.setLatLng([point.lat, point.lng]).addTo(map);
    if (label) marker?.getElement()?.setAttribute('aria-label', label);
  }, [marker, map, point.lat, point.lng, label]);

  return createPortal(
    <AppImage asset="assets/images/location-filled.svg" className={`size-44 drop-shadow-md ${color}`} />,
    picture,
  );
}
