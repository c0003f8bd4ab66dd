import { expect, test } from 'vitest';
import { CallStatistics } from './call_statistics';

const nothingPaused = { outgoing: false, incoming: false };
const pair = { type: 'candidate-pair', id: 'used', nominated: true };
const video = (bytesSent: number, bytesReceived: number) => [
  { type: 'outbound-rtp', kind: 'audio', bytesSent: 1 },
  { type: 'outbound-rtp', kind: 'video', bytesSent },
  { type: 'inbound-rtp', kind: 'video', bytesReceived },
];

test.each([
  [199_999, 'bad'],
  [200_000, 'minimum'],
  [599_999, 'minimum'],
  [600_000, 'recommended'],
  [1_199_999, 'recommended'],
  [1_200_000, 'good'],
  [undefined, 'unknown'],
])('a way for %s bits a second is %s', (availableOutgoingBitrate, quality) => {
  const statistics = new CallStatistics();
  // Another pair was tried before.
  const before = { ...pair, id: 'before', availableOutgoingBitrate: 1 };
  const transport = { type: 'transport', selectedCandidatePairId: 'used' };
  statistics.update([before, { ...pair, availableOutgoingBitrate }, transport], nothingPaused);
  expect(statistics.callQuality).toBe(quality);
});

test('the rates are those since the last look, also after a pause', () => {
  const statistics = new CallStatistics();
  const look = (sent: number, received: number, paused = nothingPaused) => {
    statistics.update([pair, ...video(sent, received)], paused);
    return [statistics.outgoingKbps, statistics.incomingKbps];
  };
  expect(look(25_000, 50_000)).toEqual([100, 200]);
  expect(look(50_000, 50_000)).toEqual([100, 0]);
  expect(look(60_000, 75_000, { outgoing: true, incoming: false })).toEqual([null, 100]);
  expect(look(85_000, 75_000)).toEqual([100, 0]);
  statistics.update([], nothingPaused);
  expect(statistics.outgoingKbps).toBeNull();
});
