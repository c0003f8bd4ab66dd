import type { PlatformData } from '../data/platform_data';
import { patientsOf, personInView } from './access';
import { patientSummary } from './people';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { digits, text } from './shapes';

function videoWith(data: PlatformData, id: number) {
  const video = data.helpVideos.find((each) => each.id === id);
  if (!video) throw new Refusal(404, `there is no help video ${id}`);
  return video;
}

export const helpVideosRoutes = [
  signedIn('GET', '/rest/Mobile/HelpVideo/Assigned/Patients', { idVideo: digits }, (call) => {
    const { usernames } = videoWith(call.data, call.fields.idVideo);
    return patientsOf(call)
      .filter(({ username }) => usernames.has(username))
      .map(patientSummary);
  }),
  signedIn('DELETE', '/rest/Mobile/HelpVideo/Assign', { username: text, idVideo: digits }, (call) => {
    const { username } = personInView(call, call.fields.username);
    if (!videoWith(call.data, call.fields.idVideo).usernames.delete(username)) {
      throw new Refusal(404, `${username} does not have this help video`);
    }
  }),
];
