import { useLocalizations } from '@/core/domain/use_controller';
import { translator } from '@/core/localization/translator';
import { rootNavigator } from '@/core/navigation/navigator';
import { MessageType } from '@/core/ui/message_type';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import * as Utils from '@/utils/utils';
import type { DisplayReading, OcrPrompts } from '../../domain/display_reading/measurement_ocr.controller';
import { useAddMeasurement } from '../use_add_measurement';
import { QuestionDialog, ValueInWords, ValueQuestionDialog } from '../value_question.dialog';
import { ReadPicture } from './picture_frame';

export const ocrPrompts: OcrPrompts = {
  isRight: (reading) =>
    rootNavigator.showDialog<boolean>(() => <MeasurementVerificationDialog {...reading} />),
  triesAgain: (reason) => rootNavigator.showDialog<boolean>(() => <RetryOcrDialog {...reason} />),
  reportFailure() {
    Utils.showMessageDialog(translator.text('measurementOcrScreen.failure'), MessageType.error).catch(
      Utils.logFailure,
    );
  },
};

/** Asks whether the display really shows this value. */
function MeasurementVerificationDialog({ value, position, picture }: DisplayReading) {
  const texts = useLocalizations();
  const { manualEntry } = useAddMeasurement();
  const isGlucose = manualEntry.selectedDevice?.modelName === ManualDeviceTypeEnum.glc;
  return (
    <ValueQuestionDialog>
      {picture && <ReadPicture picture={picture} className="mb-12 h-100 w-full" />}
      <ValueInWords entry={manualEntry} position={position} value={value} />
      {isGlucose && <p className="pt-8">{texts.text('measurementOcrScreen.glucoseHint')}</p>}
    </ValueQuestionDialog>
  );
}

/** Asks whether the person takes another picture. */
function RetryOcrDialog({ noValueRead }: { noValueRead: boolean }) {
  const texts = useLocalizations();
  return (
    <QuestionDialog title={texts.text('measurementOcrScreen.retry')}>
      {noValueRead && <p className="text-16">{texts.text('measurementOcrScreen.noValueRead')}</p>}
    </QuestionDialog>
  );
}
