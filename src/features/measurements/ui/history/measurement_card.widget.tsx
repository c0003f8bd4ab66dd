import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import { AppImage } from '@/core/ui/app_image';
import { RoundButton } from '@/core/ui/round_button';
import type { MeasurementModel } from '@/models/measurement.model';
import { MeasurementValueState, type ValueBounds } from '@/models/measurement_value_state';
import type { ImageAsset } from '@/resources/image_assets';
import * as Utils from '@/utils/utils';
import { MeasurementCommentDialog } from '../measurement_comment.dialog';
import { valueText } from '../value_text';

interface MeasurementCardWidgetProps {
  measurement: MeasurementModel;
  /** What was measured. */
  title: string;
  /** The bounds for each of its values; empty when there are none. */
  thresholds: readonly ValueBounds[];
  /** The value that is judged, or -1 for all of them. */
  valueIndex: number;
}

const stateIcons: Record<MeasurementValueState, ImageAsset> = {
  [MeasurementValueState.criticallyHigh]: 'assets/images/very-high.svg',
  [MeasurementValueState.high]: 'assets/images/high.svg',
  [MeasurementValueState.good]: 'assets/images/done.svg',
  [MeasurementValueState.unknown]: 'assets/images/done.svg',
  [MeasurementValueState.low]: 'assets/images/low.svg',
  [MeasurementValueState.criticallyLow]: 'assets/images/very-low.svg',
};

/** One measurement on the time line of a history. */
export function MeasurementCardWidget(props: MeasurementCardWidgetProps) {
  const { measurement, title, thresholds, valueIndex } = props;
  const texts = useLocalizations();
  const { state, date, units, isNight, deviceDescription } = measurement;
  const tint = { backgroundColor: Utils.getColor15ByState(state).css };
  const judgement = measurement.getMeasurementStateDescription(thresholds, texts, valueIndex);
  return (
    <article className="flex gap-12 leading-snug">
      <div className="flex flex-col items-center" aria-hidden="true">
        <span
          className="grid size-36 place-items-center rounded-36"
          style={{ ...tint, color: Utils.getColorByState(state).css }}
        >
          <AppImage
            asset={stateIcons[measurement.getMeasurementStateEnum(thresholds, valueIndex)]}
            className="size-22"
          />
        </span>
        <span className="w-2 grow" style={tint} />
      </div>
      <div className="min-w-0 grow pb-16">
        <header className="flex justify-between gap-8">
          <h3 className="font-bold">{title}</h3>
          <time dateTime={date}>{Utils.dateStringToTimeString(date)}</time>
        </header>
        <p>
          <b>{valueText(measurement, valueIndex)}</b>
          {!isNight && units && ` ${units}`}
          {judgement && ` - ${judgement.toLowerCase()}`}
        </p>
        <Executant measurement={measurement} />
        {deviceDescription && (
          <p className="text-14 text-dark-blue/75">
            {texts.text('measurementHistory.source')}: {deviceDescription}
          </p>
        )}
      </div>
    </article>
  );
}

/** Who has measured, in which way, and the note to it. */
function Executant({ measurement }: { measurement: MeasurementModel }) {
  const texts = useLocalizations();
  const { formalEntity, manual, hasComment } = measurement;
  const way = texts.text(`measurementHistory.${manual ? 'manualMeasurementBy' : 'autoMeasurementBy'}`);
  const showNote = () =>
    void rootNavigator.showDialog(() => <MeasurementCommentDialog measurement={measurement} />);
  return (
    <div className="flex items-center justify-between gap-8 text-14 text-dark-blue/75">
      {formalEntity && (
        <p>
          {way} {texts.text(`measurementHistory.${roleOf(formalEntity.idEntity)}`)}
        </p>
      )}
      {hasComment && (
        <span className="-my-14 ml-auto">
          <RoundButton
            asset="assets/images/questionnaire.svg"
            label={texts.text('measurementScreen.note')}
            onTap={showNote}
          />
        </span>
      )}
    </div>
  );
}

/** What somebody is to the one who looks. */
function roleOf(idEntity: number) {
  const { credentials, selectedPatient } = sessionManager;
  if (String(idEntity) === credentials.entity) return 'me';
  return selectedPatient?.idEntity === idEntity ? 'thePatient' : 'theCaretaker';
}
