/*
 * Goes through the minutes once and counts light and deep ones from the first sleeping minute
 * until the wearer stays awake too long or walks. The closed night becomes a reading, dated at the
 * minute that ended it. A night still open after the last minute yields no reading, only its start
 * in openSince.
 */
import type { DatedReading } from '../generic_device.model';
import { type Nights, type NotedMinute, window } from './noted_minutes';

/** What is shorter is no night. */
const shortestNight = 60;
/** Whoever is awake for longer has got up. */
const longestWaking = 5;

/** Newer bands say themselves which minutes were slept. */
export function nightsOfMiBand6(
  minutes: readonly NotedMinute[],
  isTypeSleep: (kind: number) => boolean,
): Nights {
  const found: DatedReading[] = [];
  let openSince: Date | undefined;
  let awake = 0;
  let light = 0;
  let deep = 0;
  let steps = 0;
  for (const [index, minute] of minutes.entries()) {
    steps = (index + 1) % window.steps === 0 ? 0 : steps + minute.steps;
    if (isTypeSleep(minute.kind)) {
      openSince ??= minute.time;
      awake = 0;
      if (isDeep(minute)) deep += 1;
      else light += 1;
    } else if (openSince) {
      awake += 1;
      // Five waking minutes in a row still belong to the night, the sixth ends it.
      if (awake <= longestWaking && minute.steps <= 20 && steps <= 20) continue;
      // Exactly 60 slept minutes are dropped, 61 are told.
      if (light + deep > shortestNight) {
        found.push({ reading: { LSLP: `${light}`, DSLP: `${deep}`, ASLP: '0' }, date: minute.time });
      }
      openSince = undefined;
      awake = 0;
      light = 0;
      deep = 0;
    }
  }
  return { readings: found, openSince };
}

const isDeep = ({ more: [, , first, second] }: NotedMinute) => (second & 0x7f) > 55 || (first & 0x7f) > 60;
