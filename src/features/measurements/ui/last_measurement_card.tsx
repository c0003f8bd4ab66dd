import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import type { MeasurementModel } from '@/models/measurement.model';
import type { ValueBounds } from '@/models/measurement_value_state';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import { measurementName } from './measurement_name';
import { openHistory } from './open_history';
import { textColorByState } from './state_text_color';
import { valueText } from './value_text';

interface LastMeasurementCardProps {
  measurement: MeasurementModel;
  /** The bounds that are set for the patient. */
  thresholds?: readonly ValueBounds[];
}

/** The last measurement of one kind, as a row of a list. A tap shows the earlier ones. */
export function LastMeasurementCard({ measurement, thresholds = [] }: LastMeasurementCardProps) {
  const texts = useLocalizations();
  const { state, exactDate, dataTypeGroupCode } = measurement;
  const textColor = textColorByState(state);
  return (
    <li>
      <button
        type="button"
        className="flex w-full items-center gap-10 rounded-16 border border-main-blue/10 bg-white p-10 text-left shadow-sm"
        onClick={() => openHistory(measurement)}
      >
        <span
          className="grid size-44 shrink-0 place-items-center rounded-44"
          style={{
            backgroundColor: Utils.getColor15ByState(state).css,
            color: Utils.getColor60ByState(state).css,
          }}
        >
          <AppImage asset={MeasurementConstants.getIconFileName(dataTypeGroupCode)} className="size-28" />
        </span>
        <span className="min-w-0 grow">
          <span className="flex items-baseline justify-between gap-8">
            <b>{measurementName(measurement, texts)}</b>
            {/* Not everybody can tell the colours apart. */}
            {state !== 0 && (
              <span className={`font-semibold text-13 ${textColor}`}>
                {measurement.getMeasurementStateDescription(thresholds, texts)}
              </span>
            )}
          </span>
          <span className="block leading-tight">
            <Value measurement={measurement} className={textColor} />
            <span className="text-13 text-dark-blue/75">
              {Utils.getMeasurementCardDate(exactDate, texts)}
            </span>
          </span>
        </span>
      </button>
    </li>
  );
}

function Value({ measurement, className }: { measurement: MeasurementModel; className: string }) {
  const { isNight, unit } = measurement;
  return (
    <span className={`whitespace-nowrap text-14 ${className}`}>
      <b className="text-18">{valueText(measurement) || '-'}</b>
      {!isNight && unit && ` ${unit}`}
    </span>
  );
}
