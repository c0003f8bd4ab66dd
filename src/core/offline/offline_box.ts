import type { EncryptedBox } from '@/platform/encrypted_boxes/encrypted_boxes';
import { platform } from '@/platform/platform';
import { fromBase64Url, toBase64Url } from '@/utils/base64_url';

// It outlives every logout: what somebody else has left waiting can be read again later.
const keyName = 'offline_box_request_key';

async function readKey(): Promise<Uint8Array | null> {
  const stored = await platform.secureStorage.read(keyName);
  return stored ? fromBase64Url(stored) : null;
}

/** Several first uses at once get the same key, also those of several windows. */
const getOrGenerateKey = async () =>
  (await readKey()) ??
  platform.windows.withSession(async () => {
    const stored = await readKey();
    if (stored) return stored;
    const key = crypto.getRandomValues(new Uint8Array(32));
    await platform.secureStorage.write(keyName, toBase64Url(key));
    return key;
  });

/** The encrypted store of everything that waits for the network. */
export async function openOfflineBox(): Promise<EncryptedBox> {
  return platform.encryptedBoxes.open('offline_box', await getOrGenerateKey());
}

/** The server's answers that outlive the page. */
const keptAnswerNames = ['devices', 'tasks'] as const;
export type KeptAnswerName = (typeof keptAnswerNames)[number];

export async function openKeptAnswers(): Promise<EncryptedBox> {
  return platform.encryptedBoxes.open('kept_answers', await getOrGenerateKey());
}

/** Also one that no key opens any more. */
export async function clearKeptAnswer(name: KeptAnswerName) {
  const box = await platform.encryptedBoxes.open('kept_answers', (await readKey()) ?? new Uint8Array(32));
  await box.update(name, () => undefined);
}

export const clearKeptAnswers = () => Promise.all(keptAnswerNames.map(clearKeptAnswer));
