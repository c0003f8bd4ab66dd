import type { Map as LeafletMap } from 'leaflet';
import { createContext, useContext } from 'react';

export const MapContext = createContext<LeafletMap | null>(null);

/** The map that a shape or a pin lies on. */
export const useMap = () => useContext(MapContext)!;
