import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';

/** When the latest message came while the application was not in front, in epoch milliseconds. */
const toldAtKey = 'toldAt';

/** A full disk must not keep the message itself from its person. */
export const noteNews = () => platform.preferences.set(toldAtKey, Date.now()).catch(Utils.logFailure);

export async function wasToldSince(moment: number): Promise<boolean> {
  // Written by the context that handles such messages.
  await platform.preferences.reload();
  return (platform.preferences.get<number>(toldAtKey) ?? 0) > moment;
}
