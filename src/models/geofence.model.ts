import { type Codec, integer, listOf, nested, optional, real, record, text } from './record';

/** A point of the map, in degrees. */
export class LatLngModel extends record({ lat: real, lng: real }) {
  /** Beyond the date line the degrees begin anew. */
  static onMap(lat: number, lng: number) {
    const isWithin = lng >= -180 && lng < 180;
    const turned = (((lng + 180) % 360) + 360) % 360;
    return new LatLngModel({ lat: Math.min(90, Math.max(-90, lat)), lng: isWithin ? lng : turned - 180 });
  }
}

export class CircleFenceModel extends record({
  center: nested(() => LatLngModel),
  /** In metres. */
  radius: real,
}) {}

/** A circle, or the corners of a polygon in the order in which they were drawn. */
export type Fence = CircleFenceModel | readonly LatLngModel[];

const corners = listOf(nested(() => LatLngModel));

/** The platform knows its degrees and metres by the decimal point. */
const decimal = (value: number) => (Number.isInteger(value) ? value.toFixed(1) : String(value));
const pointText = ({ lat, lng }: LatLngModel) => `{"lat":${decimal(lat)},"lng":${decimal(lng)}}`;

/** The shape travels as a text of its own. */
const fence: Codec<Fence> = {
  read(json) {
    const shape: unknown = JSON.parse(text.read(json));
    return Array.isArray(shape) ? corners.read(shape) : CircleFenceModel.fromJson(shape);
  },
  write: (shape) =>
    shape instanceof CircleFenceModel
      ? `{"center":${pointText(shape.center)},"radius":${decimal(shape.radius)}}`
      : `[${shape.map(pointText).join()}]`,
};

const Geofence = record({
  /** Null until the server has stored it. */
  idGeofence: optional(integer),
  name: text,
  isCircular: { read: (json) => json === true, write: (value) => value } satisfies Codec<boolean>,
  fence,
});

/** An area that a carer has drawn for a patient. */
export class GeofenceModel extends Geofence {
  constructor(values: ConstructorParameters<typeof Geofence>[0]) {
    super(values);
    if (this.isCircular !== this.fence instanceof CircleFenceModel) {
      throw new TypeError(`The shape of "${this.name}" is another one than it says`);
    }
  }
}
