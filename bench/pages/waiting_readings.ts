/*
 * Fills the browser's storage with as many readings as the address asks for, for the patient it
 * names, and then tells so by the page's title. It leaves a function on the window with which a
 * bench can time one reading more.
 */
import { AddMeasurementHelper } from '@/features/measurements/data/add_measurement_helper';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { browserPlatform } from '@/platform/browser_platform';
import { installPlatform } from '@/platform/platform';
import { toLocalIsoString } from '@/utils/date_format';

declare global {
  interface Window {
    /** Answers after how many milliseconds the reading is on the disk. */
    storeOneMore(): Promise<number>;
  }
}

const wanted = new URLSearchParams(location.search);
const patientId = Number(wanted.get('patient'));

const readingAt = (time: number, value: number) =>
  new MeasurementDataModel({
    date: toLocalIsoString(new Date(time)),
    data: [String(value)],
    dataType: ['BHR'],
    mac: '020000000080',
  });

/** One reading for each of the last minutes, the latest now. */
async function store(count: number) {
  installPlatform(await browserPlatform());
  const now = Date.now();
  // The values go from 60 to 99 and begin again, so index 41 has 61.
  const readings = Array.from({ length: count }, (_, index) =>
    readingAt(now - (count - index) * 60_000, 60 + (index % 40)),
  );
  await AddMeasurementHelper.storeSelectedMeasurements(readings, patientId);
}

// Set before the readings are stored, so it is there by the time the title changes.
window.storeOneMore = async () => {
  const start = performance.now();
  await AddMeasurementHelper.insertMeasurements([readingAt(Date.now(), 60)], patientId);
  return performance.now() - start;
};

await store(Number(wanted.get('count')));
document.title = 'Stored';
