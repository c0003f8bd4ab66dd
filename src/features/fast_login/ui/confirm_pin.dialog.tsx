import type { KeyboardEvent } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import * as Utils from '@/utils/utils';
import { LoginMethodEnum } from '../data/fast_login_method.model';
import { LocalAuthenticationController } from '../domain/local_authentication.controller';
import { type ConfirmationProps, useConfirmed } from './confirmation';
import { ConfirmationFrame } from './confirmation_frame';
import { KeyBoardFieldWidget } from './key_board_field.widget';

/** Asks for the PIN, or twice for a new one. */
export function ConfirmPinDialog(props: ConfirmationProps) {
  const { verify } = props;
  const texts = useLocalizations();
  const controller = useController(getIt(LocalAuthenticationController));
  const goOn = useConfirmed(LoginMethodEnum.pin, props);
  const isConfirming = verify || controller.pinConfirmStage;

  async function type(digit: string) {
    if (controller.isPinComplete) return;
    controller.setCurrentPinDigit(digit);
    if (!controller.isPinComplete) return;
    await (verify ? controller.verifyStoredPinDigit() : controller.verifyPinDigit());
    if (controller.pinSuccess) await goOn('localAuthScreen.pinEnableSuccess');
  }

  const onDigit = (digit: string) => void type(digit).catch(Utils.logFailure);
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (/^\d$/.test(key)) onDigit(key);
    if (key === 'Backspace') controller.clearCurrentPin();
  };

  return (
    <ConfirmationFrame
      title={texts.text(isConfirming ? 'localAuthScreen.confirmPin' : 'localAuthScreen.enterPin')}
      verify={verify}
      error={errorOf(controller)}
      onLeave={() => controller.resetPinState()}
      onKeyDown={onKeyDown}
    >
      <PinSlots controller={controller} />
      <KeyBoardFieldWidget
        onDigit={onDigit}
        onDelete={() => controller.clearCurrentPin()}
        onReset={verify ? undefined : () => controller.resetPinState()}
      />
    </ConfirmationFrame>
  );

  function errorOf({ pinError, viewState }: LocalAuthenticationController) {
    if (pinError) return texts.text('localAuthScreen.pinMismatch');
    if (viewState === ViewState.error) return texts.text('localAuthScreen.errorMessage');
  }
}

/** Shows how much is typed, never what. */
function PinSlots({ controller }: { controller: LocalAuthenticationController }) {
  const texts = useLocalizations();
  const { pinDigits, pinIndex, pinSuccess } = controller;
  return (
    <div className="mb-auto flex gap-16 pb-24">
      <p className="sr-only" role="status">
        {texts.textWithVariables('localAuthScreen.pinProgress', { digitCount: pinIndex })}
      </p>
      {pinDigits.map((digit, slot) => (
        <span
          // biome-ignore lint/suspicious/noArrayIndexKey: a slot is its place.
          key={slot}
          className={`grid size-48 place-items-center rounded-12 border-2 ${pinSuccess ? 'border-good-green bg-good-green' : 'border-white/70'}`}
        >
          {digit && <span className="size-16 rounded-16 bg-white" />}
        </span>
      ))}
    </div>
  );
}
