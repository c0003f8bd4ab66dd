import { useEffect } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { AppImage } from '@/core/ui/app_image';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import { LoginMethodEnum } from '../data/fast_login_method.model';
import { LocalAuthenticationController } from '../domain/local_authentication.controller';
import { type ConfirmationProps, useConfirmed } from './confirmation';
import { ConfirmationFrame } from './confirmation_frame';

const words = {
  fingerprint: {
    title: 'localAuthScreen.confirmFingerprint',
    success: 'localAuthScreen.fingerprintEnableSuccess',
    icon: 'assets/images/finger-print.svg',
  },
  face: {
    title: 'localAuthScreen.confirmFace',
    success: 'localAuthScreen.faceEnableSuccess',
    icon: 'assets/images/face-id.svg',
  },
} as const;

const wordsFor = ({ isFingerprintAvailable }: LocalAuthenticationController) =>
  isFingerprintAvailable ? words.fingerprint : words.face;

/** Lets the phone recognise its user, as soon as it opens. */
export function ConfirmBiometricsDialog(props: ConfirmationProps) {
  const { verify = false } = props;
  const texts = useLocalizations();
  const controller = useController(getIt(LocalAuthenticationController));
  const { title, icon } = wordsFor(controller);
  const goOn = useConfirmed(LoginMethodEnum.biometric, props);
  const isBusy = controller.viewState === ViewState.busy;
  const hasFailed = controller.viewState === ViewState.error;

  async function recognise() {
    if (controller.viewState === ViewState.busy) return;
    const isRecognised = await controller.confirmBiometrics(texts.text('localAuthScreen.confirmBiometrics'));
    if (isRecognised) await goOn(wordsFor(controller).success);
  }
  const askPhone = () => void recognise().catch(Utils.logFailure);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once; after that at the person's wish.
  useEffect(askPhone, []);

  return (
    <ConfirmationFrame
      title={texts.text(title)}
      verify={verify}
      error={hasFailed ? texts.text('localAuthScreen.errorMessage') : undefined}
      onLeave={() => controller.setState(ViewState.idle)}
      canGoBack={hasFailed}
      isLight={verify}
    >
      <button
        type="button"
        className={`grid size-100 shrink-0 place-items-center rounded-100 ${verify ? 'bg-main-blue/50' : 'bg-white/30'}`}
        aria-label={texts.text(title)}
        onClick={askPhone}
      >
        <AppImage asset={icon} className="size-56" />
      </button>
      <div className="mb-auto min-h-80 w-full max-w-280 pt-30">
        {hasFailed && <AppButtonWidget text={texts.text('homeScreen.retry')} onTap={askPhone} />}
        {isBusy && !verify && <LoadingIndicator className="text-white" />}
      </div>
    </ConfirmationFrame>
  );
}
