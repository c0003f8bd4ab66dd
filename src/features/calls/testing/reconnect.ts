import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import type { TestPlatform } from '@/platform/testing/test_platform';

/** The phone loses its network and finds it again: every connection is opened anew. */
export async function reconnect(phone: TestPlatform) {
  for (const kind of ['none', 'wifi'] as const) {
    const isChanged = new Promise<void>((resolve) => {
      const stop = connectivityManager.connectivityChangedStream.listen(() => {
        stop();
        resolve();
      });
    });
    phone.setNetwork(kind);
    await isChanged;
  }
}
