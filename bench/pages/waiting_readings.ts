import { AddMeasurementHelper } from '@/features/measurements/data/add_measurement_helper';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { browserPlatform } from '@/platform/browser_platform';
import { installPlatform } from '@/platform/platform';
import { toLocalIsoString } from '@/utils/date_format';

/** One reading for each of the last minutes, the latest now. */
async function store(count: number, patientId: number) {
  installPlatform(await browserPlatform());
  const now = Date.now();
  const readings = Array.from({ length: count }, (_, index) => {
    const date = toLocalIsoString(new Date(now - (count - index) * 60_000));
    return new MeasurementDataModel({
      date,
      data: [String(60 + (index % 40))],
      dataType: ['BHR'],
      mac: '020000000080',
    });
  });
  await AddMeasurementHelper.storeSelectedMeasurements(readings, patientId);
}

const wanted = new URLSearchParams(location.search);
await store(Number(wanted.get('count')), Number(wanted.get('patient')));
document.title = 'Stored';
