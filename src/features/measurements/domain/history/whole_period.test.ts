import { expect, test } from 'vitest';
import type { MeasurementModel } from '@/models/measurement.model';
import type { MeasurementsRepository } from '../../data/measurements.repository';
import { loadWholePeriod } from './whole_period';

const query = { dataTypeGroups: ['HBR'], username: 'anna', startDate: new Date(), endDate: new Date() };

/** A server that holds so many measurements, and gets one more with each request. */
function serverWith(count: number, { isBusy = false } = {}) {
  const held = Array.from({ length: count }, (_, id) => ({ id }) as MeasurementModel);
  const server = { pending: 0, mostPending: 0 };
  const repository = {
    async getMeasurementsHistory({ numPage }: { numPage: number }) {
      server.pending += 1;
      server.mostPending = Math.max(server.mostPending, server.pending);
      await new Promise((resolve) => setTimeout(resolve));
      server.pending -= 1;
      if (isBusy) held.unshift({ id: -held.length } as MeasurementModel);
      return held.slice((numPage - 1) * 30, numPage * 30);
    },
  } as unknown as MeasurementsRepository;
  return { server, repository };
}

test.each([
  ['nothing', 0, 63, 0, false, 1],
  ['a little', 29, 63, 29, false, 1],
  ['much', 1000, 63, 1000, false, 6],
  ['too much for one look', 100, 3, 90, true, 2],
])('of %s, what may be shown is loaded in order with few requests at once', async (...values) => {
  const [, count, limit, expected, isCutOff, atOnce] = values;
  const { server, repository } = serverWith(count);
  const found = await loadWholePeriod(repository, query, limit);
  expect(found!.measurements.map(({ id }) => id)).toEqual([...Array(expected).keys()]);
  expect([found!.isCutOff, server.mostPending]).toEqual([isCutOff, atOnce]);
});

test('what arrives while a period loads makes no other measurement count twice', async () => {
  const { repository } = serverWith(100, { isBusy: true });
  const ids = (await loadWholePeriod(repository, query))!.measurements.map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);
});
