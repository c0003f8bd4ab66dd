import { addMinutes } from 'date-fns';
import { mean } from '../averaging_device.model';
import type { Reading } from '../generic_device.model';

const sampleLength = 4;

/** What the band has noted of one minute. */
interface Sample {
  time: Date;
  kind: number;
  /** How much its wearer moved. */
  intensity: number;
  steps: number;
  heartRate: number;
}

interface DatedReading {
  reading: Reading;
  date: Date;
}

/** In minutes: so many are told as one reading. */
const window = { steps: 11, heartRate: 61 };

/** What was measured in the minutes from the start on, of which the band sends four bytes each. */
export function readingsOfActivity(bytes: Uint8Array, start: Date): DatedReading[] {
  const samples = Array.from({ length: bytes.length / sampleLength }, (_, index) => {
    const [kind, intensity, steps, heartRate] = bytes.subarray(index * sampleLength);
    return { time: addMinutes(start, index), kind, intensity, steps, heartRate };
  });
  const readings = [...heartRatesIn(samples), ...stepsIn(samples), ...sleepIn(samples)];
  return readings.sort((one, other) => one.date.getTime() - other.date.getTime());
}

function heartRatesIn(samples: readonly Sample[]): DatedReading[] {
  return inParts(samples, window.heartRate).flatMap((part) => {
    const counted = part.filter(({ heartRate }) => heartRate > 10 && heartRate < 255);
    if (counted.length === 0) return [];
    const rate = mean(counted.map(({ heartRate }) => heartRate));
    const BHR = Number.isInteger(rate) ? rate.toFixed(1) : String(rate);
    return { reading: { BHR }, date: new Date(mean(counted.map(({ time }) => time.getTime()))) };
  });
}

function stepsIn(samples: readonly Sample[]): DatedReading[] {
  return inParts(samples, window.steps).flatMap((part) => {
    const steps = part.reduce((sum, sample) => sum + sample.steps, 0);
    if (steps === 0) return [];
    const isWhole = part.length === window.steps;
    return { reading: { BSC: String(steps) }, date: isWhole ? part[part.length - 1].time : new Date() };
  });
}

/** Sleep is told when its wearer walks again: a night that still lasts is not. */
function sleepIn(samples: readonly Sample[]): DatedReading[] {
  const found: DatedReading[] = [];
  let isAsleep = false;
  let isDeep = false;
  let stillMinutes = 0;
  let light = 0;
  let deep = 0;
  let steps = 0;
  for (const [index, sample] of samples.entries()) {
    const isMoving = sample.intensity !== 0;
    stillMinutes = isMoving ? 0 : stillMinutes + 1;
    steps = (index + 1) % window.steps === 0 ? 0 : steps + sample.steps;
    if (sample.kind === 0x70 && stillMinutes > 13) {
      if (!isAsleep) light = index - lastAwake(samples, index);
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
      found.push({ reading: { LSLP: `${light}`, DSLP: `${deep}`, ASLP: '0' }, date: sample.time });
      isAsleep = false;
      isDeep = false;
      light = 0;
      deep = 0;
    }
  }
  return found;
}

/** The latest minute up to this one in which the wearer was up, or else the first. */
function lastAwake(samples: readonly Sample[], index: number) {
  const isUp = ({ kind, steps }: Sample) => steps !== 0 || (kind >= 0x5b && kind <= 0x60);
  return Math.max(0, samples.slice(0, index + 1).findLastIndex(isUp));
}

const inParts = (samples: readonly Sample[], length: number) =>
  Array.from({ length: Math.ceil(samples.length / length) }, (_, part) =>
    samples.slice(part * length, (part + 1) * length),
  );
