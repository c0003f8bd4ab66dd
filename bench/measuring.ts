/*
 * Times the measurement screen on simulated phones that share one application, one with ten
 * readings waiting to be sent and one with a thousand. Opening and scrolling are compared between
 * the two; then the large one is closed and the rest runs on the small one: single readings, two
 * weeks of a band, memory. Each step leaves the screen again, since the next one starts from home.
 * Some medians serve again as the comparison of later figures.
 */
import { Application, type Phone } from '../e2e/application.ts';
import type { MiBand3 } from '../simulator/devices/mi_band3.ts';
import { type Figure, median } from './figure.ts';

const rounds = 5;
const monitor = '02:00:00:00:00:80';
const band = '02:00:00:00:0B:A3';
/** The demo patient who measures, and her entity id. */
const patient = { username: 'anna', id: 1001 };

/** What measuring costs, from the opening of its screen to the reading that appears. */
export async function* measuringFigures(): AsyncGenerator<Figure> {
  const application = await Application.start();
  const [few, many] = [await phoneWith(application, 10), await phoneWith(application, 1000)];
  const opening: { few: number[]; many: number[] } = { few: [], many: [] };
  const scrolling: { few: number[]; many: number[] } = { few: [], many: [] };
  for (let round = 0; round < rounds; round += 1) {
    for (const [name, phone] of Object.entries({ few, many }) as ['few' | 'many', Phone][]) {
      opening[name].push(await openMeasuring(phone));
      scrolling[name].push(await scroll(phone));
      await leave(phone);
    }
  }
  await many.close();
  const screenOpens = { what: 'opening the screen', value: median(opening.few) };
  yield {
    what: 'The measurement screen opens with a thousand readings that wait',
    value: median(opening.many),
    unit: 'ms',
    comparison: { what: 'with ten', value: median(opening.few) },
  };
  yield {
    what: 'They scroll, a frame',
    value: median(scrolling.many),
    unit: 'ms',
    comparison: { what: 'of ten', value: median(scrolling.few) },
  };

  const reading = median(await readingTimes(few));
  yield {
    what: "From a device's last packet to the reading on the screen",
    value: reading,
    unit: 'ms',
    comparison: screenOpens,
  };

  const weeks = await readTwoWeeks(few);
  yield {
    what: 'The same for two weeks of a fitness band, some 1500 readings',
    value: weeks.shownAfter,
    unit: 'ms',
    comparison: { what: 'for one reading', value: reading },
  };
  yield {
    what: 'The longest that a tap waits while the band is read',
    value: weeks.longestFrame,
    unit: 'ms',
    comparison: screenOpens,
  };

  const [early, late] = await memoryAfterVisits(few, [5, 50]);
  yield {
    what: 'Memory after fifty visits to the measurement screen',
    value: late,
    unit: 'MB',
    comparison: { what: 'after five', value: early },
  };
  await application.stop();
}

/** A phone on which readings of the signed-in patient wait to be sent. */
async function phoneWith(application: Application, count: number): Promise<Phone> {
  const phone = await application.openPhone({ as: patient.username });
  // Storage belongs to an origin, so the page that stores the readings has to come from the one in
  // the phone's frame, and in the same browser context.
  const address = new URL(phone.desk.frame('patient')!.url());
  const page = await phone.desk.context().newPage();
  await page.goto(`${address.origin}/waiting_readings.html?count=${count}&patient=${patient.id}`);
  await page.waitForFunction(() => document.title === 'Stored');
  await page.close();
  // The first visit also loads the screen.
  await openMeasuring(phone);
  await leave(phone);
  return phone;
}

/** From the tap to the painted list. */
async function openMeasuring(phone: Phone): Promise<number> {
  await phone.button('Add something').click();
  return phone.button('Take a measurement').evaluate(async (button: HTMLElement) => {
    const start = performance.now();
    button.click();
    while (!document.querySelector('input[type=checkbox]')) await new Promise(requestAnimationFrame);
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });
}

async function leave(phone: Phone) {
  await phone.pressBack();
  await phone.top.getByTestId('home').waitFor();
  // openMeasuring takes the first check box for the new list, so none of the old one may be left.
  await phone.top.locator('input[type=checkbox]').first().waitFor({ state: 'detached' });
}

/** Through the list and back, a step in each frame. */
const scroll = (phone: Phone): Promise<number> =>
  phone.top
    .locator('input[type=checkbox]')
    .first()
    .evaluate(async (checkbox) => {
      const frames = 60;
      let list = checkbox.parentElement!;
      // Climbs to the nearest ancestor that scrolls and has more than it can show. If there is
      // none, the climb goes past the root element and throws.
      while (list.scrollHeight <= list.clientHeight || getComputedStyle(list).overflowY !== 'auto') {
        list = list.parentElement!;
      }
      const start = performance.now();
      for (let frame = 0; frame < frames; frame += 1) {
        // Rises from 0 to 1 and falls again: frame 15 of 60 gives 0.5, frame 30 gives 1, frame 45
        // gives 0.5. The browser stops at the end of the list by itself.
        const way = 1 - Math.abs(1 - (2 * frame) / frames);
        list.scrollTop = way * list.scrollHeight;
        await new Promise(requestAnimationFrame);
      }
      return (performance.now() - start) / frames;
    });

async function readingTimes(phone: Phone): Promise<number[]> {
  const times: number[] = [];
  for (let round = 0; round < rounds; round += 1) {
    await openMeasuring(phone);
    // Another value in each round, 130 to 134, so that a reading of an earlier round cannot be
    // taken for the new one.
    const systolic = 130 + round;
    // Begins to watch before the device measures, and is awaited only afterwards, so that a quick
    // reading is not timed too late.
    const shown = phone.top.evaluate(async (screen, value) => {
      while (!screen.textContent.includes(value)) await new Promise(requestAnimationFrame);
      await new Promise(requestAnimationFrame);
      // Adding the time origin gives times that can be subtracted even if phone and device live in
      // documents that began at different moments.
      return performance.timeOrigin + performance.now();
    }, `${systolic}/81`);
    const sent = phone.device.evaluate(
      (_, { remoteId, reading }) =>
        new Promise<number>((resolve) => {
          const device = window.desk.devices.find(remoteId)!;
          device.addListener(() => {
            if (device.packets.at(-1)?.kind === 'notify') resolve(performance.timeOrigin + performance.now());
          });
          device.measure(reading);
        }),
      { remoteId: monitor, reading: { systolic, diastolic: 81, pulse: 70 } },
    );
    times.push((await shown) - (await sent));
    await leave(phone);
  }
  return times;
}

/** A band that is new to the phone tells everything that it has noted. */
async function readTwoWeeks(phone: Phone) {
  await openMeasuring(phone);
  const told = phone.device.evaluate(
    (_, remoteId) =>
      new Promise<number>((resolve) => {
        const device = window.desk.devices.find(remoteId) as MiBand3;
        const night = new Array(480).fill([0x70, 0, 0, 58]);
        const day = new Array(960).fill([1, 40, 5, 71]);
        device.measure();
        // A day has 480 + 960 = 1440 records, one for each minute, so two weeks make 20,160.
        // Flattening takes away the days only; each record stays an array of four numbers.
        device.note(new Array(14).fill([...night, ...day]).flat());
        device.addListener(() => {
          const { kind, bytes } = device.packets.at(-1)!;
          // These bytes count as the end only after more than a thousand packets, so the same ones
          // earlier in the exchange are passed over.
          const isEnd = kind === 'notify' && String(bytes) === '16,2,1' && device.packets.length > 1000;
          if (isEnd) resolve(performance.timeOrigin + performance.now());
        });
      }),
    band,
  );
  const shown = phone.top.evaluate(async (screen) => {
    let [longestFrame, frameAt] = [0, performance.now()];
    while (!screen.textContent.includes('Steps')) {
      await new Promise(requestAnimationFrame);
      // A tap waits for the same thread as these callbacks, so the widest gap between two is the
      // longest wait: callbacks at 0, 16, 140 and 156 ms give 124.
      longestFrame = Math.max(longestFrame, performance.now() - frameAt);
      frameAt = performance.now();
    }
    return { longestFrame, at: performance.timeOrigin + frameAt };
  });
  const { longestFrame, at } = await shown;
  await leave(phone);
  return { longestFrame, shownAfter: at - (await told) };
}

/** What the page still holds, in megabytes, after each of these numbers of visits. */
async function memoryAfterVisits(phone: Phone, counts: readonly number[]): Promise<number[]> {
  const tools = await phone.desk.context().newCDPSession(phone.desk);
  const found: number[] = [];
  for (let visits = 1; visits <= Math.max(...counts); visits += 1) {
    await openMeasuring(phone);
    await leave(phone);
    // The results come in the order of the visits, not of the counts, so the caller names the
    // smaller count first.
    if (!counts.includes(visits)) continue;
    // Without this, objects that nobody holds any more would count too.
    await tools.send('HeapProfiler.collectGarbage');
    found.push((await tools.send('Runtime.getHeapUsage')).usedSize / 1e6);
  }
  return found;
}
