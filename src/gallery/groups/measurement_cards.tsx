import type { MeasurementController } from '@/features/measurements/domain/measurement.controller';
import { HealthSummary } from '@/features/measurements/ui/health_summary';
import { LastMeasurementCard } from '@/features/measurements/ui/last_measurement_card';
import { SquareMeasurementCard } from '@/features/measurements/ui/square_measurement_card';
import { MeasurementModel } from '@/models/measurement.model';
import { SleepDataModel } from '@/models/sleep_data.model';
import type { Group } from '../group';

// Nothing is set for this patient: the server's judgement shows.
const measurementController = { getThresholdsByDataType: () => [] } as unknown as MeasurementController;

const measurement = (
  name: string,
  dataTypeGroupCode: string,
  values: string[],
  more: Partial<MeasurementModel>,
) =>
  new MeasurementModel({
    ...{ date: '2026-03-07T08:05:00', manual: false, state: 0, name, dataTypeGroupCode, values },
    ...more,
  });

const card = (...values: Parameters<typeof measurement>) => (
  <SquareMeasurementCard
    measurement={measurement(...values)}
    measurementController={measurementController}
    onTap={() => {}}
  />
);

const night = [
  new SleepDataModel({ startTime: '2026-03-06T23:05:00', endTime: '2026-03-07T06:40:00', stage: 'DEEP' }),
];

export default {
  specimens: {
    Cards: (
      <div className="grid grid-cols-2 justify-items-center gap-16">
        {card('Blood pressure', 'BLP', ['128.0', '85.0'], { unit: 'mmHg' })}
        {card('Temperature', 'TMP', ['36.5'], { unit: 'ºC', state: 1 })}
        {card('Weight', 'WGT', ['72.45'], { unit: 'kg', state: 2 })}
        {card('Steps', 'SC', ['12345'], {})}
        {card('Sleep', 'SLP', ['3.5', '1.75', '0.5'], { sleepData: night })}
        {card('NT-proBNP, natriuretic peptide', 'PBNP', [], { unit: 'pg/mL' })}
      </div>
    ),
    'Rows of the health tab': (
      <ul className="flex flex-col gap-10">
        <LastMeasurementCard
          measurement={measurement('Blood pressure', 'BLP', ['128.0', '85.0'], { unit: 'mmHg' })}
        />
        <LastMeasurementCard
          measurement={measurement('Temperature', 'TMP', ['37.9'], { unit: 'ºC', state: 1 })}
        />
        <LastMeasurementCard
          measurement={measurement('NT-proBNP, natriuretic peptide', 'PBNP', ['1250.0'], {
            unit: 'pg/mL',
            state: 2,
          })}
        />
        <LastMeasurementCard measurement={measurement('Sleep', 'SLP', [], { sleepData: night })} />
      </ul>
    ),
    'General state': (
      <div className="flex flex-col gap-24">
        {[0, 1, 2].map((state) => (
          <HealthSummary key={state} state={state} />
        ))}
      </div>
    ),
  },
} satisfies Group;
