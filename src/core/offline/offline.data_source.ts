import { register } from '@/core/injection/get_it';
import type { EncryptedBox } from '@/platform/encrypted_boxes/encrypted_boxes';
import { openOfflineBox } from './offline_box';
import { isRetried, type OfflineRequestModel, UserCacheModel } from './offline_request.model';

type Change = (requests: readonly OfflineRequestModel[]) => readonly OfflineRequestModel[];

/** One queue for each person whom the requests are for, under the person's user name. */
export class OfflineDataSource {
  private box: Promise<EncryptedBox> | null = null;

  async getAllRequests(userName: string): Promise<readonly OfflineRequestModel[]> {
    const box = await this.openBox();
    return requestsOf(await box.get(userName));
  }

  async getUserNames(): Promise<string[]> {
    const box = await this.openBox();
    return box.keys();
  }

  store(request: OfflineRequestModel, userName: string) {
    return this.change(userName, (requests) => [
      ...requests.filter((earlier) => !isRetried(earlier, request)),
      request,
    ]);
  }

  /** Of several equal requests only the first leaves. What takes its place stands where it stood. */
  remove(request: OfflineRequestModel, userName: string, replacement: readonly OfflineRequestModel[] = []) {
    return this.change(userName, (requests) => {
      const index = requests.findIndex((each) => each.equals(request));
      return index < 0 ? requests : requests.toSpliced(index, 1, ...replacement);
    });
  }

  removeWhere(test: (request: OfflineRequestModel) => boolean, userName: string) {
    return this.change(userName, (requests) => requests.filter((request) => !test(request)));
  }

  /** No other window of the application works on this subject at the same time. */
  async exclusively<T>(subject: string, work: () => Promise<T>): Promise<T> {
    const box = await this.openBox();
    return box.exclusively(subject, work);
  }

  private async change(userName: string, change: Change) {
    const box = await this.openBox();
    await box.update(userName, (stored) => {
      const requests = change(requestsOf(stored));
      return requests.length > 0 ? new UserCacheModel({ userName, requests }).toJson() : undefined;
    });
  }

  /** Opened once, so that two first uses cannot each make a key. */
  private openBox(): Promise<EncryptedBox> {
    this.box ??= openOfflineBox().catch((error) => {
      this.box = null;
      throw error;
    });
    return this.box;
  }
}

const requestsOf = (stored: unknown) => (stored ? UserCacheModel.fromJson(stored).requests : []);

register(OfflineDataSource, () => new OfflineDataSource());
