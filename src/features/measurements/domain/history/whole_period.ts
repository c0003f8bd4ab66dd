import type { MeasurementModel } from '@/models/measurement.model';
import type { MeasurementsRepository } from '../../data/measurements.repository';

type HistoryQuery = Parameters<MeasurementsRepository['getMeasurementsHistory']>[0];

/** What the server gives at once. */
const pageSize = 30;
/** A watch can tell a value every minute: nobody could wait for a year of that. */
const mostPages = 63;

interface WholePeriod {
  readonly measurements: readonly MeasurementModel[];
  /** There are more, older ones. */
  readonly isCutOff: boolean;
}

/** Everything that was measured in a period; null when a part of it could not be loaded. */
export async function loadWholePeriod(
  repository: MeasurementsRepository,
  query: Omit<HistoryQuery, 'numPage'>,
): Promise<WholePeriod | null> {
  const measurements: MeasurementModel[] = [];
  // Most periods fit on one page. The more there were, the more are asked for at once: 1, 2, 4 …
  for (let first = 1; first < mostPages; first *= 2) {
    const numbers = Array.from({ length: first }, (_, index) => first + index);
    const pages = await Promise.all(
      numbers.map((numPage) => repository.getMeasurementsHistory({ ...query, numPage })),
    );
    for (const page of pages) {
      if (!page) return null;
      measurements.push(...page);
    }
    if (pages.at(-1)!.length < pageSize) return { measurements, isCutOff: false };
  }
  return { measurements, isCutOff: true };
}
