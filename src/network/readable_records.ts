import { anything, listOf } from '@/models/record';
import { logError } from '@/utils/logging';

const items = listOf(anything);

/**
 * What can be read of the server's list, where one damaged record must not hide all others. The rest is logged and
 * left out. A list of which nothing can be read throws.
 */
export function readableRecords<T>(list: unknown, read: (item: unknown) => T) {
  const records: T[] = [];
  const failures: unknown[] = [];
  for (const item of items.read(list)) {
    try {
      records.push(read(item));
    } catch (failure) {
      failures.push(failure);
    }
  }
  if (failures.length > 0 && records.length === 0) throw failures[0];
  for (const failure of failures) void logError(`A record can't be read and is left out: ${failure}`);
  return { records, isIncomplete: failures.length > 0 };
}
