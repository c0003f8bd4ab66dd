import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import { CheckSquare } from '@/core/ui/checkbox.widget';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { AppColors } from '@/resources/app_colors';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import { boundsForEach } from '../domain/thresholds';
import { MeasurementName } from './measurement_name';
import { groupOf, judgementText, readingValue } from './reading_text';
import { textColorByState } from './state_text_color';
import { useAddMeasurement } from './use_add_measurement';

interface AddMeasurementCardProps {
  measurement: MeasurementDataModel;
  selected: boolean;
  onTap: () => void;
}

/** For a value of which nobody can say yet how good it is. */
const unjudged = { fill: AppColors.darkBlue10, icon: AppColors.darkBlue, text: 'text-dark-blue' };

const judged = (state: number) => ({
  fill: Utils.getColor15ByState(state),
  icon: Utils.getColorByState(state),
  text: textColorByState(state),
});

/** A measurement that waits to be sent, with a tick. */
export function AddMeasurementCard({ measurement, selected, onTap }: AddMeasurementCardProps) {
  const { thresholds, readings } = useAddMeasurement();
  const texts = useLocalizations();
  const { dataType, date, comment } = measurement;
  const group = groupOf(measurement);
  const isJudged = thresholds !== null || group === ManualDeviceTypeEnum.slp;
  const look = isJudged
    ? judged(measurement.getMeasurementState(boundsForEach(thresholds, dataType)))
    : unjudged;

  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the square is the control.
    <label className="flex cursor-pointer items-center gap-10 border-dark-blue/15 border-b py-12 has-focus-visible:bg-main-blue/10">
      <CheckSquare value={selected} onTap={onTap} />
      <span
        className="relative grid size-44 shrink-0 place-items-center rounded-44"
        style={{ backgroundColor: look.fill.css, color: look.icon.css }}
      >
        <AppImage asset={MeasurementConstants.getIconFileName(group)} className="size-28" />
        {readings.isOnCommentsPage && comment && <NoteBadge />}
      </span>
      <span className="min-w-0 grow">
        <span className="flex flex-wrap items-baseline justify-between gap-x-8">
          <b className="text-16">
            <MeasurementName groupCode={group} />
          </b>
          {/* Not everybody can tell the colours apart. */}
          <span className={`font-semibold text-13 ${look.text}`}>
            {judgementText(measurement, thresholds, texts)}
          </span>
        </span>
        <span className="block leading-tight">
          <span className={`whitespace-nowrap text-14 ${look.text}`}>
            <b className="text-20">{readingValue(measurement)}</b>{' '}
            {Utils.getMeasurementDataUnit(dataType[0], texts)}
          </span>
          <span className="text-13 text-dark-blue/75">{Utils.getMeasurementCardDate(date, texts)}</span>
        </span>
      </span>
    </label>
  );
}

function NoteBadge() {
  const texts = useLocalizations();
  return (
    <span className="absolute -right-4 -bottom-4 grid size-22 place-items-center rounded-22 bg-white text-dark-blue/60">
      <AppImage
        asset="assets/images/questionnaire.svg"
        className="size-18"
        label={texts.text('measurementScreen.note')}
      />
    </span>
  );
}
