import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { translator } from '@/core/localization/translator';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { DialogButton } from '@/core/ui/dialog_button';
import { DialogCard } from '@/core/ui/dialog_card';
import { MessageType } from '@/core/ui/message_type';
import * as Utils from '@/utils/utils';
import type { OcrPrompts } from '../../domain/display_reading/measurement_ocr.controller';

export const ocrPrompts: OcrPrompts = {
  isRight: (value) =>
    rootNavigator.showDialog<boolean>(() => <MeasurementVerificationDialog value={value} />),
  triesAgain: (reason) => rootNavigator.showDialog<boolean>(() => <RetryOcrDialog {...reason} />),
  reportFailure() {
    Utils.showMessageDialog(translator.text('measurementOcrScreen.failure'), MessageType.error).catch(
      Utils.logFailure,
    );
  },
};

/** Asks whether the display really shows this value. */
function MeasurementVerificationDialog({ value }: { value: string }) {
  const texts = useLocalizations();
  return (
    <QuestionDialog title={texts.text('measurementOcrScreen.measurementVerification')}>
      <p className="font-semibold text-38">{value}</p>
    </QuestionDialog>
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

/** Closes with true for "yes" and false for "no". */
function QuestionDialog({ title, children }: { title: string; children?: ReactNode }) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <DialogCard title={title} className="">
      <div className="px-20 pb-16 text-center empty:hidden">{children}</div>
      <footer className="flex justify-between border-dark-blue/15 border-t px-8">
        <DialogButton
          text={texts.text('measurementOcrScreen.no')}
          icon="assets/images/close.svg"
          onTap={() => route.close(false)}
        />
        <DialogButton
          text={texts.text('measurementOcrScreen.yes')}
          icon="assets/images/check.svg"
          onTap={() => route.close(true)}
        />
      </footer>
    </DialogCard>
  );
}
