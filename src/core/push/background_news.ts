import { platform } from '@/platform/platform';

/** When the latest message came while the application was not in front, in epoch milliseconds. */
const toldAtKey = 'toldAt';

export const noteNews = () => platform.preferences.set(toldAtKey, Date.now());

export async function wasToldSince(moment: number): Promise<boolean> {
  // Written by the context that handles such messages.
  await platform.preferences.reload();
  return (platform.preferences.get<number>(toldAtKey) ?? 0) > moment;
}
