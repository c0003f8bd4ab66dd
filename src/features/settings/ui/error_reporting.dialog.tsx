import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { ErrorReportingController } from '@/core/errors/error_reporting.controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { DialogCard } from '@/core/ui/dialog_card';
import { InputWidget } from '@/core/ui/input.widget';
import { InputTriggerWidget } from '@/core/ui/input_trigger.widget';
import { MessageType } from '@/core/ui/message_type';
import { PickerCustomWidget } from '@/core/ui/picker_custom.widget';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import * as Utils from '@/utils/utils';

/** Lets the person tell what went wrong, and when. */
export function openErrorReport() {
  const controller = new ErrorReportingController();
  // A tap beside the dialog must not throw away what was written.
  void rootNavigator.showDialog(() => <ErrorReportingDialog controller={controller} />, {
    isDismissible: false,
  });
}

export function ErrorReportingDialog({ controller }: { controller: ErrorReportingController }) {
  const texts = useLocalizations();
  const route = useRoute();
  const tell = useOutcomeMessage();
  const { viewState, selectedTimeOption } = useController(controller);
  const timeOptions = Utils.getOptionTimeList(texts);

  const chooseTime = () =>
    void rootNavigator.showDialog(() => (
      <PickerCustomWidget
        title={texts.text('errorReportingDialog.selectOption')}
        options={timeOptions}
        initialPosition={selectedTimeOption}
        onSelected={(index) => controller.setReportErrorDate(index)}
      />
    ));

  /** The dialog stays with what was written until that has arrived. */
  async function send() {
    await controller.sendReport();
    const isSent = controller.viewState === ViewState.idle;
    if (isSent) route.close();
    await tell(
      texts.text(`errorReportingDialog.${isSent ? 'success' : 'error'}`),
      isSent ? MessageType.success : MessageType.error,
    );
  }

  return (
    <DialogCard title={texts.text('errorReportingDialog.title')} className="max-h-full">
      <div className="flex flex-col gap-16 overflow-y-auto px-20 pb-20">
        <p>{texts.text('errorReportingDialog.message')}</p>
        <InputTriggerWidget
          iconAsset="assets/images/edit-task.svg"
          label={texts.text('errorReportingDialog.selectOption')}
          value={timeOptions[selectedTimeOption]}
          hasValue
          hasError={false}
          onTap={chooseTime}
        />
        <InputWidget
          hint={texts.text('errorReportingDialog.form')}
          initialText={controller.comment}
          textInputAction="done"
          lines={5}
          onChanged={(text) => {
            controller.comment = text;
          }}
        />
        <AppButtonWidget
          text={texts.text('errorReportingDialog.send')}
          isLoading={viewState === ViewState.busy}
          onTap={() => void send().catch(Utils.logFailure)}
        />
      </div>
    </DialogCard>
  );
}
