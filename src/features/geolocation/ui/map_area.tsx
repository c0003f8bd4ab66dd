import { Circle, LatLngBounds, Polygon, type PolylineOptions } from 'leaflet';
import { useEffect, useEffectEvent } from 'react';
import { CircleFenceModel, type Fence, type GeofenceModel, type LatLngModel } from '@/models/geofence.model';
import { AppColors } from '@/resources/app_colors';
import { useMap } from './map_context';

interface MapAreaProps {
  fence: Fence;
  /** What it is called, for those who can touch it. */
  name?: string;
  /** Without it the map gets the taps. */
  onTap?: () => void;
}

const toMap = ({ lat, lng }: LatLngModel) => [lat, lng] as [number, number];

function layerOf(fence: Fence, options: PolylineOptions) {
  const look = { ...options, weight: 2, fillOpacity: 0.3 };
  return fence instanceof CircleFenceModel
    ? new Circle(toMap(fence.center), { ...look, radius: fence.radius, color: AppColors.mainBlue.css })
    : new Polygon(fence.map(toMap), { ...look, color: AppColors.goodGreen.css });
}

function extentOf(fence: Fence) {
  if (fence instanceof CircleFenceModel) return 2 * fence.radius;
  const bounds = new LatLngBounds(fence.map(toMap));
  return bounds.isValid() ? bounds.getSouthWest().distanceTo(bounds.getNorthEast()) : 0;
}

/** So that a small area inside a large one can be touched. */
export const largestFirst = (geofences: readonly GeofenceModel[]) =>
  geofences.toSorted((a, b) => extentOf(b.fence) - extentOf(a.fence));

/** A blue circle or a green polygon on the map. */
export function MapArea({ fence, name, onTap }: MapAreaProps) {
  const map = useMap();
  const isTouchable = onTap !== undefined;
  const tap = useEffectEvent(() => onTap?.());
  useEffect(() => {
    const layer = layerOf(fence, { interactive: isTouchable, bubblingMouseEvents: false }).addTo(map);
    const element = layer.getElement();
    if (isTouchable && element) {
      layer.on('click', () => tap());
      element.setAttribute('role', 'button');
      element.setAttribute('tabindex', '0');
      element.setAttribute('aria-label', name ?? '');
      element.addEventListener('keydown', (event) => {
        if ((event as KeyboardEvent).key === 'Enter') tap();
      });
    }
    return () => {
      layer.remove();
    };
  }, [map, fence, name, isTouchable]);
  return null;
}
