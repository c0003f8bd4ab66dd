import type { MeasurementModel } from '@/models/measurement.model';
import type { MeasurementsRepository } from '../../data/measurements.repository';
import { eachOnce } from './measured_values';

type HistoryQuery = Parameters<MeasurementsRepository['getMeasurementsHistory']>[0];

/** What the server gives at once. */
const pageSize = 30;
/** A watch can tell a value every minute: nobody could wait for a year of that. */
const mostPages = 63;
const mostAtOnce = 6;

interface WholePeriod {
  readonly measurements: readonly MeasurementModel[];
  /** There are more, older ones. */
  readonly isCutOff: boolean;
}

/** Everything that was measured in a period; null when a part of it could not be loaded. */
export async function loadWholePeriod(
  repository: MeasurementsRepository,
  query: Omit<HistoryQuery, 'numPage'>,
  limit = mostPages,
): Promise<WholePeriod | null> {
  const found: (readonly MeasurementModel[])[] = [];
  while (found.length < limit) {
    const loaded = found.length;
    // Most periods fit on one page. The more there were, the more are asked for at once: 1, 2, 4, 6, 6 …
    const count = Math.min(loaded + 1, mostAtOnce, limit - loaded);
    const numbers = Array.from({ length: count }, (_, index) => loaded + 1 + index);
    const pages = await Promise.all(
      numbers.map((numPage) => repository.getMeasurementsHistory({ ...query, numPage })),
    );
    for (const page of pages) {
      if (!page) return null;
      found.push(page);
    }
    if (pages.at(-1)!.length < pageSize) return { measurements: eachOnce(found), isCutOff: false };
  }
  return { measurements: eachOnce(found), isCutOff: true };
}
