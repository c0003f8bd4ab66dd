import { readFileSync } from 'node:fs';

/** A video of the catalogue, and who has it. */
export interface HelpVideo {
  id: number;
  title: string;
  group: string;
  /** In seconds. */
  duration: number;
  usernames: Set<string>;
}

const helpVideo = (id: number, title: string, group: string, ...usernames: string[]): HelpVideo => ({
  id,
  title,
  group,
  duration: 60 + (id % 7) * 25,
  usernames: new Set(usernames),
});

export const seededHelpVideos = (): HelpVideo[] => [
  helpVideo(301, 'How to measure your blood pressure', 'Measuring', 'anna', 'henk'),
  helpVideo(302, 'Using an inhaler', 'Lungs', 'henk'),
  helpVideo(303, 'Weighing yourself at the same time every day', 'Measuring', 'anna'),
  helpVideo(304, 'Respirar melhor: exercícios para fazer sentado', 'Lungs', 'anna'),
  helpVideo(305, 'Caring for your feet when you have diabetes', 'Diabetes', 'anna'),
  helpVideo(306, 'Getting up safely after a fall', 'Moving', 'anna', 'henk', 'rui', 'clara'),
  helpVideo(307, 'Sorting your tablets for the week', 'Medication', 'anna'),
  helpVideo(308, 'Five exercises for stronger legs', 'Moving'),
  helpVideo(309, 'What to do when your sugar is low', 'Diabetes'),
];

const dataUrl = (type: string, content: string | Uint8Array) =>
  `data:${type};base64,${Buffer.from(content).toString('base64')}`;

/** A few seconds without sound that stand in for every video. They are part of the answer: pages play no other address of this machine. */
const film = dataUrl('video/webm', readFileSync(new URL('help_video.webm', import.meta.url)));

const colours = ['#009ebb', '#00445e', '#b3467c', '#7a5bb0', '#3d7f3f'];

const thumbnail = ({ id, group }: HelpVideo) =>
  dataUrl(
    'image/svg+xml',
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180" width="320" height="180">
<rect width="320" height="180" fill="${colours[id % colours.length]}"/>
<text x="160" y="40" font-family="sans-serif" font-size="24" fill="#fff" text-anchor="middle">${group}</text>
</svg>`,
  );

/** As the platform sends it. */
export const helpVideoRecord = (video: HelpVideo) => ({
  idVideo: video.id,
  title: video.title,
  group: video.group,
  videoUrl: film,
  imageThumbnail: thumbnail(video),
  duration: video.duration,
});
