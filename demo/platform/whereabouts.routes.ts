/*
 * Answers where a person is and keeps the areas drawn for them. Reading finds the person by
 * username through personInView, while storing and deleting find a patient of the viewer by the
 * number in the path. Areas of all people share one list, so the owner's name is stored with each
 * and taken off before an area is sent.
 */
import type { Area } from '../data/whereabouts';
import { patientsOf, personInView } from './access';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { digits, flag, like, type Shape, text } from './shapes';

/**
 * The decimal part is required: "52.0" and "1.5e-7" match, "52" does not.
 */
const number = String.raw`-?\d+\.\d+(e-\d+)?`;
const point = `\\{"lat":${number},"lng":${number}\\}`;
/**
 * Matches the exact text, so a blank or another order of the keys is refused.
 */
const circle = new RegExp(`^\\{"center":${point},"radius":${number}\\}$`);
const polygon = new RegExp(`^\\[${point}(,${point})*\\]$`);

/** An area that is not stored yet has the field, but no number in it. */
const idGeofence: Shape<number | null> = (value) => (value === '' ? null : digits(value));

const withoutOwner = ({ username: _, ...area }: Area) => area;

const path = '/rest/Mobile/Location';

/**
 * Being allowed to see someone is not enough here: the person must be among the viewer's patients.
 */
function patientWith(idEntity: number, viewer: Parameters<typeof patientsOf>[0]) {
  const patient = patientsOf(viewer).find((each) => each.idEntity === idEntity);
  if (!patient) throw new Refusal(403, `${viewer.account.username} may not change this person's areas`);
  return patient;
}

export const whereaboutsRoutes = [
  signedIn('GET', `${path}/Last`, { username: text }, (call) => {
    const { username } = personInView(call, call.fields.username);
    return call.data.whereabouts.places.get(username) ?? { location: null };
  }),
  signedIn('GET', `${path}/Geofences`, { username: text }, (call) => {
    const { username } = personInView(call, call.fields.username);
    return call.data.whereabouts.areas.filter((area) => area.username === username).map(withoutOwner);
  }),
  signedIn(
    'POST',
    `${path}/Geofence/:id`,
    { idGeofence, name: like(/\S/, 'a name'), isCircular: flag, fence: text },
    (call) => {
      const { idGeofence: formerId, ...area } = call.fields;
      const { username } = patientWith(call.id, call);
      const { whereabouts } = call.data;
      if (!(area.isCircular ? circle : polygon).test(area.fence))
        throw new Refusal(400, 'the fence is no shape');
      // Null stands for a new area. A number that no area has passes as well, and the area is then
      // stored without it.
      if (whereabouts.areas.some((each) => each.idGeofence === formerId)) {
        throw new Refusal(409, 'this area is stored already');
      }
      return withoutOwner(whereabouts.store({ ...area, username }));
    },
  ),
  signedIn('DELETE', `${path}/Geofence/:id`, { idGeofence: digits }, (call) => {
    const { username } = patientWith(call.id, call);
    const { areas } = call.data.whereabouts;
    // Owner and number must both match, so another person's area gives 404 even if its number is
    // right.
    const place = areas.findIndex(
      (area) => area.username === username && area.idGeofence === call.fields.idGeofence,
    );
    if (place < 0) throw new Refusal(404, 'there is no such area');
    areas.splice(place, 1);
  }),
];
