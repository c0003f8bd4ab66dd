import type { EncryptedBox } from '@/platform/encrypted_boxes/encrypted_boxes';
import { platform } from '@/platform/platform';
import { fromBase64Url, toBase64Url } from '@/utils/base64_url';

// It outlives every logout: what somebody else has left waiting can be read again later.
const keyName = 'offline_box_request_key';

async function getOrGenerateKey(): Promise<Uint8Array> {
  const stored = await platform.secureStorage.read(keyName);
  if (stored) return fromBase64Url(stored);
  const key = crypto.getRandomValues(new Uint8Array(32));
  await platform.secureStorage.write(keyName, toBase64Url(key));
  return key;
}

/** The encrypted store of everything that waits for the network. */
export async function openOfflineBox(): Promise<EncryptedBox> {
  return platform.encryptedBoxes.open('offline_box', await getOrGenerateKey());
}
