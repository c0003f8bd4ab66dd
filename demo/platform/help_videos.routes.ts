/*
 * Lists help videos and assigns them to people. The state behind every route is the set
 * `usernames` of each video, which holds the people who have it: the lists filter by that set, and
 * assigning or removing changes it. People named in a request go through `personInView` and videos
 * through `videoWith`, before anything is changed.
 */
import { helpVideoRecord } from '../data/help_videos';
import type { PlatformData } from '../data/platform_data';
import { assignedBy, patientsOf, personInView } from './access';
import { patientSummary } from './people';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { digits, ids, inBrackets, optional, text } from './shapes';

/**
 * Refuses an unknown id with 404, so that callers can use the video without a check of their own.
 */
function videoWith(data: PlatformData, id: number) {
  const video = data.helpVideos.find((each) => each.id === id);
  if (!video) throw new Refusal(404, `there is no help video ${id}`);
  return video;
}

export const helpVideosRoutes = [
  signedIn('GET', '/rest/WsDataManager/HelpVideo', { username: text }, (call) => {
    const { username } = personInView(call, call.fields.username);
    return call.data.helpVideos.filter(({ usernames }) => usernames.has(username)).map(helpVideoRecord);
  }),
  signedIn('GET', '/rest/Mobile/HelpVideo/Available', { username: optional(text) }, (call) => {
    assignedBy(call.profile);
    // Without a username there is no owner, and the filter below keeps every video. With one, the
    // videos that this person already has are left out.
    const owner = call.fields.username === undefined ? undefined : personInView(call, call.fields.username);
    return call.data.helpVideos
      .filter(({ usernames }) => !owner || !usernames.has(owner.username))
      .map((video) => ({ ...helpVideoRecord(video), idInstitutions: [call.idInstitution] }));
  }),
  signedIn('GET', '/rest/Mobile/HelpVideo/Assigned/Patients', { idVideo: digits }, (call) => {
    // The video is looked up first, so an unknown id is refused and does not look like a video
    // that nobody has.
    const { usernames } = videoWith(call.data, call.fields.idVideo);
    return patientsOf(call)
      .filter(({ username }) => usernames.has(username))
      .map(patientSummary);
  }),
  signedIn('GET', '/rest/Mobile/HelpVideo/Unassigned/Patients', { idVideos: ids }, (call) => {
    assignedBy(call.profile);
    // One of these videos is enough to leave a patient out: for videos 1 and 2, a patient who has
    // only 2 is not listed.
    const videos = call.fields.idVideos.map((id) => videoWith(call.data, id));
    return patientsOf(call)
      .filter(({ username }) => !videos.some(({ usernames }) => usernames.has(username)))
      .map(patientSummary);
  }),
  signedIn('POST', '/rest/Mobile/HelpVideo/Assign', { usernames: inBrackets, idVideos: ids }, (call) => {
    assignedBy(call.profile);
    const { usernames, idVideos } = call.fields;
    if (usernames.length === 0 || idVideos.length === 0) throw new Refusal(400, 'there is nothing to assign');
    // All people and all videos are resolved before the loop below adds the first name. If one of
    // them is refused, no video has been changed.
    const owners = usernames.map((username) => personInView(call, username));
    const videos = idVideos.map((id) => videoWith(call.data, id));
    // Every person gets every video: two people and three videos make six additions. A person who
    // already has a video stays in its set once.
    for (const video of videos) for (const { username } of owners) video.usernames.add(username);
  }),
  signedIn('DELETE', '/rest/Mobile/HelpVideo/Assign', { username: text, idVideo: digits }, (call) => {
    const { username } = personInView(call, call.fields.username);
    // `delete` tells whether the name was in the set, so this one call both removes it and finds
    // out that there was nothing to remove.
    if (!videoWith(call.data, call.fields.idVideo).usernames.delete(username)) {
      throw new Refusal(404, `${username} does not have this help video`);
    }
  }),
];
