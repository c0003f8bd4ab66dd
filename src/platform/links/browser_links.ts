import { EventStream } from '@/utils/event_stream';
import { newsFromWorker, takeLaunchNews } from '../push/worker_news';
import type { Intents, Links, SharedFiles } from './links';

/** A link stands in the address that opened the application: `/?link=…`. */
export function browserLinks(): Links {
  const address = new URL(location.href);
  const link = address.searchParams.get('link');
  if (link !== null) {
    // A reload is no new link.
    address.searchParams.delete('link');
    history.replaceState(history.state, '', address);
  }
  return { getInitialLink: async () => link, links: new EventStream() };
}

/** No other application can send a page an intent. */
export const browserIntents = (): Intents => ({
  getInitialIntent: async () => null,
  intents: new EventStream(),
});

export const browserSharedFiles = (): SharedFiles => ({
  getInitialFiles: async () => (await takeLaunchNews('sharedFiles')) ?? [],
  files: newsFromWorker('sharedFiles'),
});
