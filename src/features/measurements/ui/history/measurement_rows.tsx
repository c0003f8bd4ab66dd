import { useLocalizations } from '@/core/domain/use_controller';
import type { MeasurementModel } from '@/models/measurement.model';
import { uniqueKeys } from '@/utils/unique_keys';
import * as Utils from '@/utils/utils';
import type { MeasurementDay } from '../../domain/history/measured_values';
import type { MeasurementCardWidget } from './measurement_card.widget';

type Card = ReturnType<typeof MeasurementCardWidget>;

/** The cards of a history under the headings of their days, each a row of its own, as a `Virtualizer` wants them. */
export const measurementRows = (
  days: readonly MeasurementDay[],
  cardOf: (measurement: MeasurementModel) => Card,
) => {
  const rows = days.flatMap(({ day, measurements }) =>
    measurements.map((measurement, index) => ({ measurement, newDay: index === 0 ? day : null })),
  );
  const keys = uniqueKeys(rows, ({ measurement }) => keyOf(measurement));
  return rows.map(({ measurement, newDay }, index) => (
    <div key={keys[index]} className="bg-white px-20">
      {newDay && <DayHeading day={newDay} />}
      {cardOf(measurement)}
    </div>
  ));
};

/** Not every server names its measurements. Pressure and pulse are measured at the same moment. */
const keyOf = ({ id, date, dataTypeGroupCode }: MeasurementModel) =>
  id === null ? `${date} ${dataTypeGroupCode}` : String(id);

function DayHeading({ day }: { day: Date }) {
  const texts = useLocalizations();
  return <h2 className="pt-8 pb-12 font-semibold text-16">{Utils.getMeasurementDateString(day, texts)}</h2>;
}
