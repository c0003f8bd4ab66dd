import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import { FittedText } from '@/core/ui/fitted_text';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import type { MeasurementModel } from '@/models/measurement.model';
import { plainNumber } from '@/models/measurement_value_state';
import { MeasurementConstants } from '@/resources/measurement_constants';
import type { MeasurementController } from '../domain/measurement.controller';
import { measurementName } from './measurement_name';
import { textColorByState } from './state_text_color';
import { readableValue, valueText } from './value_text';

interface SquareMeasurementCardProps {
  /** The last one of its kind. */
  measurement: MeasurementModel;
  /** Knows the bounds that are set for the patient. */
  measurementController: MeasurementController;
  /** Leads to the earlier ones, where there is a way to them. */
  onTap?: () => void;
}

/** By a measurement's state: good, alert, critical. */
const fills = ['bg-good-green/60', 'bg-alert-yellow/60', 'bg-error-red/60'];

/** The last value of one kind, and how good it is. */
export function SquareMeasurementCard(props: SquareMeasurementCardProps) {
  const { measurement, measurementController, onTap } = props;
  const { state, dataTypeGroupCode } = measurement;
  const texts = useLocalizations();
  const thresholds = measurementController.getThresholdsByDataType(dataTypeGroupCode);
  const judgement = measurement.getMeasurementStateDescription(thresholds, texts);
  const Card = onTap ? 'button' : 'div';
  return (
    <Card
      className="flex w-152 flex-col overflow-hidden rounded-10 bg-white text-center shadow-black/30 shadow-md"
      onClick={onTap}
    >
      <span
        className={`flex h-grown-84 w-full shrink-0 items-center justify-center px-8 text-alt-black ${fills[state] ?? fills[2]}`}
      >
        {measurement.hasSleepData || measurement.values.length === 3 ? (
          <Sleep measurement={measurement} />
        ) : (
          <Values measurement={measurement} />
        )}
      </span>
      <span className="flex min-h-56 w-full grow flex-col justify-center px-8 py-4 leading-tight">
        <FittedText className="font-semibold text-15" text={measurementName(measurement, texts)} />
        {judgement && (
          <FittedText className={`font-bold text-16 ${textColorByState(state)}`} text={judgement} />
        )}
      </span>
    </Card>
  );
}

const Sleep = ({ measurement }: { measurement: MeasurementModel }) => (
  <span className="flex flex-col items-center font-bold text-16 leading-tight">
    <AppImage asset="assets/images/sleep.svg" className="size-50" />
    {valueText(measurement)}
  </span>
);

const Values = ({ measurement: { values, unit, dataTypeGroupCode } }: { measurement: MeasurementModel }) => (
  <>
    <AppImage
      asset={MeasurementConstants.getIconFileName(dataTypeGroupCode)}
      className="size-66 shrink! opacity-54"
    />
    <span className="flex flex-col font-bold text-26 leading-[0.92]">
      {shortened(values[0], dataTypeGroupCode)}
      {values.length === 2 && <span>{readableValue(values[1], dataTypeGroupCode)}</span>}
      <span className="font-normal text-13 leading-tight">{unit || '-'}</span>
    </span>
  </>
);

/** 38.9 ºC is a fever, and a kilogram more than yesterday may be water: 69.95 kg must not pass for 69. */
const withTenths: readonly string[] = [ManualDeviceTypeEnum.tmp, ManualDeviceTypeEnum.wgt];

/** Long ones lose their decimals, unless the tenths matter. */
function shortened(value = '', dataTypeGroupCode: string) {
  const text = readableValue(value, dataTypeGroupCode);
  if (plainNumber(text) === null) return text;
  const hasTenths = withTenths.includes(dataTypeGroupCode);
  const [whole, decimals = ''] = text.split('.');
  const kept = (hasTenths ? decimals.slice(0, 1) : decimals).replace(/0+$/, '');
  const exact = kept ? `${whole}.${kept}` : whole;
  return hasTenths || exact.length <= 4 ? exact : whole;
}
