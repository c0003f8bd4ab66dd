import type { Watch, WatchItem } from '../watch/watch';

/** A watch that keeps what the phone shares with it. */
export class TestWatch implements Watch {
  isPaired = true;
  items: WatchItem[] = [];

  isSupported = async () => this.isPaired;
  configure = async () => {};

  async deleteDataItems(uri: string) {
    this.items = this.items.filter(({ path }) => `wear://*${path}` !== uri);
  }

  async putDataItem(item: WatchItem) {
    this.items = [...this.items, item];
    return item;
  }
}
