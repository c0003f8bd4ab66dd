import { useLocalizations } from '@/core/domain/use_controller';
import type { MeasurementModel } from '@/models/measurement.model';
import * as Utils from '@/utils/utils';
import type { MeasurementDay } from '../../domain/history/measured_values';
import type { MeasurementCardWidget } from './measurement_card.widget';

type Card = ReturnType<typeof MeasurementCardWidget>;

/** The cards of a history under the headings of their days, each a row of its own, as a `Virtualizer` wants them. */
export const measurementRows = (
  days: readonly MeasurementDay[],
  cardOf: (measurement: MeasurementModel) => Card,
) =>
  days.flatMap(({ day, measurements }) =>
    measurements.map((measurement, index) => (
      <div key={measurement.id ?? measurement.date} className="bg-white px-20">
        {index === 0 && <DayHeading day={day} />}
        {cardOf(measurement)}
      </div>
    )),
  );

function DayHeading({ day }: { day: Date }) {
  const texts = useLocalizations();
  return <h2 className="pt-8 pb-12 font-semibold text-16">{Utils.getMeasurementDateString(day, texts)}</h2>;
}
