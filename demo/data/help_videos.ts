/** A video of the catalogue, and who has it. */
export interface HelpVideo {
  id: number;
  title: string;
  usernames: Set<string>;
}

export const seededHelpVideos = (): HelpVideo[] => [
  { id: 301, title: 'How to measure your blood pressure', usernames: new Set(['anna', 'henk']) },
  { id: 302, title: 'Using an inhaler', usernames: new Set(['henk']) },
];
