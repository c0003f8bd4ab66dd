import { BaseRepository } from '@/network/base_repository';
import { platform } from '@/platform/platform';

/**
 * The secrets of the session. A phone that can't read or keep one stops nobody: the failure is logged, and what the
 * session holds in memory counts until the application ends.
 */
export class SecureStorageRepository extends BaseRepository {
  read(key: string): Promise<string | null> {
    return this.attempt('read', () => platform.secureStorage.read(key), null);
  }

  /** Null removes a key. Several changes are one transaction. */
  write(values: Record<string, string | null>) {
    return this.succeeds('write', () => platform.secureStorage.writeAll(values));
  }

  deleteAll({ except }: { except: readonly string[] }) {
    return this.succeeds('deleteAll', () => platform.secureStorage.keepOnly(except));
  }
}

export const secureStorageRepository = new SecureStorageRepository();
