import { type Coords, GridLayer, TileLayer } from 'leaflet';
import { useEffect } from 'react';
import type { MapTilesModel, MapType } from '../domain/map_type';
import { useMap } from './map_context';

const gridLooks = {
  normal: 'bg-background-main border-main-blue/30',
  satellite: 'bg-alt-black border-white/25',
};

/** Squares that show how the map moves, where there is no picture. */
class Grid extends GridLayer {
  constructor(private readonly look: string) {
    super();
  }

  protected override createTile(_: Coords) {
    const tile = document.createElement('div');
    tile.className = `border-r border-b ${this.look}`;
    return tile;
  }
}

/** The pictures of the map, over a plain grid. */
export function MapBackground({ type, tiles }: { type: MapType; tiles: MapTilesModel | null }) {
  const map = useMap();
  const address = tiles?.[type];
  useEffect(() => {
    const grid = new Grid(gridLooks[type]).addTo(map);
    // Whose pictures are shown may ask from which site, and learns no more.
    const pictures = address && new TileLayer(address, { referrerPolicy: 'origin' }).addTo(map);
    return () => {
      grid.remove();
      if (pictures) pictures.remove();
    };
  }, [map, type, address]);
  return address && tiles?.attribution ? (
    <p className="pointer-events-none absolute right-0 bottom-0 z-1000 bg-white/75 px-4 text-10">
      {tiles.attribution}
    </p>
  ) : null;
}
