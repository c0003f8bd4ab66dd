import { ChangeNotifier } from '@/core/domain/change_notifier';
import { CircleFenceModel, type Fence, GeofenceModel, type LatLngModel } from '@/models/geofence.model';
import { hasCrossingLines } from './crossing_lines';

/** An area while a carer draws or changes it. */
export class GeofenceDraft extends ChangeNotifier {
  name = '';
  /** Of a circle; null until the map has been tapped. */
  center: LatLngModel | null = null;
  /** In metres. */
  radius = 100;
  /** Of a polygon, in the order in which they were drawn. */
  corners: readonly LatLngModel[] = [];

  constructor(readonly isCircular: boolean) {
    super();
  }

  static of({ name, isCircular, fence }: GeofenceModel) {
    const draft = new GeofenceDraft(isCircular);
    const shape = fence instanceof CircleFenceModel ? fence : { corners: fence };
    return Object.assign(draft, { name }, shape);
  }

  /** Null as long as there is nothing to see. */
  get fence(): Fence | null {
    const { center, radius, corners } = this;
    if (this.isCircular) return center && new CircleFenceModel({ center, radius });
    return corners.length > 0 ? corners : null;
  }

  get hasCrossingLines() {
    return hasCrossingLines(this.corners);
  }

  /** A polygon that encloses nothing. */
  get isOpen() {
    return !this.isCircular && this.corners.length < 3;
  }

  setName(name: string) {
    this.name = name;
    this.notifyListeners();
  }

  setRadius(radius: number) {
    this.radius = radius;
    this.notifyListeners();
  }

  /** The centre of a circle, or the next corner of a polygon. */
  addPoint(point: LatLngModel) {
    if (this.isCircular) this.center = point;
    else this.corners = [...this.corners, point];
    this.notifyListeners();
  }

  moveCorner(index: number, point: LatLngModel) {
    this.corners = this.corners.with(index, point);
    this.notifyListeners();
  }

  clearCorners() {
    this.corners = [];
    this.notifyListeners();
  }

  /** Without a name of its own the area gets the other one. */
  toGeofence(fence: Fence, otherName: string) {
    return new GeofenceModel({ name: this.name.trim() || otherName, isCircular: this.isCircular, fence });
  }
}
