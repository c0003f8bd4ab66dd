import { LatLngModel } from './geofence.model';
import { type Codec, named, optional, record, text } from './record';

/** What the phone finds about a point. */
export class AddressModel extends record({
  name: optional(text),
  street: optional(text),
  country: optional(text),
  postalCode: optional(text),
  administrativeArea: optional(text),
  subAdministrativeArea: optional(text),
  locality: optional(text),
  subLocality: optional(text),
  thoroughfare: optional(text),
  subThoroughfare: optional(text),
}) {
  override toString() {
    return `${this.street}, ${this.postalCode} ${this.administrativeArea}, ${this.country}`;
  }
}

function degrees(part: string | undefined) {
  const value = part?.trim() ? Number(part) : Number.NaN;
  if (!Number.isFinite(value)) throw new TypeError('expected "latitude,longitude"');
  return value;
}

/** Latitude and longitude stand in one text. */
const coordinate = (index: 0 | 1) =>
  named(
    'location',
    optional<number>({ read: (json) => degrees(text.read(json).split(',')[index]), write: (value) => value }),
  );

/** Looked up by the phone: the server knows nothing of it. */
const foundAddress: Codec<AddressModel | null> & { isOptional: true } = {
  isOptional: true,
  read: () => null,
  write: (value) => value,
};

/** Where a patient was when their phone last told it. */
export class UserGeolocationModel extends record({
  latitude: coordinate(0),
  longitude: coordinate(1),
  date: optional(text),
  address: foundAddress,
}) {
  /** Null while no location is known. */
  toLatLng() {
    const { latitude, longitude } = this;
    return latitude === null || longitude === null ? null : LatLngModel.onMap(latitude, longitude);
  }
}
