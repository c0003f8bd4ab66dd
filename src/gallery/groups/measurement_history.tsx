import { formatISO, set, subDays } from 'date-fns';
import { type ComponentType, useState } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useController } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import type { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import {
  DisplayMode,
  MeasurementDetailsController,
} from '@/features/measurements/domain/history/measurement_details.controller';
import { LineChartWidget } from '@/features/measurements/ui/charts/line_chart.widget';
import { CalendarWidget } from '@/features/measurements/ui/details/calendar';
import { StatisticsMeasurementsWidget } from '@/features/measurements/ui/details/statistics';
import { ChooseDataTypeDialog } from '@/features/measurements/ui/history/choose_data_type.dialog';
import { ChooseHistoryDateDialog } from '@/features/measurements/ui/history/choose_history_date.dialog';
import { MeasurementCardWidget } from '@/features/measurements/ui/history/measurement_card.widget';
import { SleepDataInfoWidget } from '@/features/measurements/ui/sleep/sleep_data_info.widget';
import { FormalEntityModel, MeasurementModel } from '@/models/measurement.model';
import { SleepDataModel } from '@/models/sleep_data.model';
import type { Group } from '../group';

const at = (daysAgo: number, hours: number, minutes = 0) =>
  formatISO(set(subDays(new Date(), daysAgo), { hours, minutes, seconds: 0 })).slice(0, 19);

const pressure = (daysAgo: number, systolic: number, diastolic: number, state = 0) =>
  new MeasurementModel({
    ...{ id: daysAgo, date: at(daysAgo, 8, 10), name: 'Blood pressure', unit: 'mmHg', units: 'mmHg' },
    ...{ values: [`${systolic}.0`, `${diastolic}.0`], state, dataTypeGroupCode: 'BLP', manual: false },
    formalEntity: new FormalEntityModel({ idEntity: 1, name: 'Anna' }),
    deviceDescription: 'Blood pressure monitor',
  });

const part = (start: string, end: string, stage: string) =>
  new SleepDataModel({ startTime: start, endTime: end, stage });

const night = new MeasurementModel({
  ...{ id: 1, date: at(0, 7), name: 'Sleep', values: [], state: 0, dataTypeGroupCode: 'SLP', manual: false },
  sleepData: [
    part(at(1, 23), at(0, 1), 'LIGHT'),
    part(at(0, 1), at(0, 2, 30), 'DEEP'),
    part(at(0, 2, 30), at(0, 3), 'REM'),
    part(at(0, 3), at(0, 3, 10), 'AWAKE'),
    part(at(0, 3, 10), at(0, 7), 'LIGHT'),
  ],
});
const nap = night.copyWith({ id: 2, date: at(0, 15), sleepData: [part(at(0, 14), at(0, 15), 'SLEEPING')] });

const pressures = [
  ...[pressure(0, 128, 82), pressure(1, 143, 91, 1), pressure(2, 186, 112, 2)],
  ...[pressure(3, 131, 84), pressure(4, 122, 79)],
];
const thresholds = [
  { dataType: 'SYS', thresholds: [80, 90, 140, 180] },
  { dataType: 'DIAS', thresholds: [50, 60, 90, 110] },
];

interface HistoryProps {
  of: readonly MeasurementModel[];
  as: ComponentType<{ controller: MeasurementDetailsController }>;
  mode?: DisplayMode;
}

/** A history that is loaded from here. */
function History({ of: measurements, as: Part, mode }: HistoryProps) {
  const [controller] = useState(() => {
    const repository = {
      getMeasurementsHistory: async () => measurements,
      getMeasurementThresholds: async () => thresholds,
    } as unknown as MeasurementsRepository;
    sessionManager.credentials = sessionManager.credentials.copyWith({ username: 'anna' });
    const made = new MeasurementDetailsController(measurements[0], repository);
    if (mode) made.toggleDisplayMode(mode);
    return made;
  });
  useController(controller);
  return controller.viewState === ViewState.idle && <Part controller={controller} />;
}

export default {
  specimens: {
    Chart: <History of={pressures} as={LineChartWidget} />,
    Calendar: <History of={pressures} as={CalendarWidget} mode={DisplayMode.calendar} />,
    'Nights and naps': <History of={[nap, night]} as={SleepDataInfoWidget} />,
    'In numbers': <History of={pressures} as={StatisticsMeasurementsWidget} />,
    Cards: pressures
      .slice(0, 3)
      .map((measurement) => (
        <MeasurementCardWidget
          key={measurement.id}
          measurement={measurement.copyWith({ comment: measurement.id === 1 ? 'After the stairs' : null })}
          title="Blood pressure"
          thresholds={thresholds.map((each) => each.thresholds)}
          valueIndex={-1}
        />
      )),
  },
  dialogs: {
    'What was measured': () =>
      rootNavigator.showDialog(() => (
        <ChooseDataTypeDialog selectedTypes={['GLC']} onTypesSelected={console.info} />
      )),
    'From when to when': () =>
      rootNavigator.showDialog(
        () => (
          <ChooseHistoryDateDialog
            startDate={subDays(new Date(), 30)}
            endDate={new Date()}
            onDatesSelected={console.info}
          />
        ),
        { transition: 'panel' },
      ),
  },
} satisfies Group;
