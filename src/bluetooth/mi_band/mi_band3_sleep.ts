import type { DatedReading } from '../generic_device.model';
import { type Nights, type NotedMinute, window } from './noted_minutes';

/** A Mi Band 3 notes only how still its wearer lies. A night is over when they walk again. */
export function nightsOfMiBand3(minutes: readonly NotedMinute[]): Nights {
  const found: DatedReading[] = [];
  let start = 0;
  let isAsleep = false;
  let isDeep = false;
  let stillMinutes = 0;
  let light = 0;
  let deep = 0;
  let steps = 0;
  for (const [index, minute] of minutes.entries()) {
    const isMoving = minute.intensity !== 0;
    stillMinutes = isMoving ? 0 : stillMinutes + 1;
    steps = (index + 1) % window.steps === 0 ? 0 : steps + minute.steps;
    if (minute.kind === 0x70 && stillMinutes > 13) {
      if (!isAsleep) {
        start = lastAwake(minutes, index);
        light = index - start;
      }
      isAsleep = true;
      if (!isDeep) {
        // It has been deep for a while when that shows.
        light -= 10;
        deep += 10;
        isDeep = true;
      }
      deep += 1;
    }
    if (isAsleep && !isDeep) light += 1;
    if (isDeep && isMoving) {
      light += 2;
      deep -= 2;
      isDeep = false;
    }
    if (isAsleep && light > 20 && steps > 20) {
      found.push({ reading: { LSLP: `${light}`, DSLP: `${deep}`, ASLP: '0' }, date: minute.time });
      isAsleep = false;
      isDeep = false;
      light = 0;
      deep = 0;
    }
  }
  // Whoever lies still now may be falling asleep.
  const open = isAsleep ? start : lastAwake(minutes, minutes.length - 1);
  return { readings: found, openSince: minutes[open]?.time };
}

/** The latest minute up to this one in which the wearer was up, or else the first. */
function lastAwake(minutes: readonly NotedMinute[], index: number) {
  const isUp = ({ kind, steps }: NotedMinute) => steps !== 0 || (kind >= 0x5b && kind <= 0x60);
  return Math.max(0, minutes.slice(0, index + 1).findLastIndex(isUp));
}
