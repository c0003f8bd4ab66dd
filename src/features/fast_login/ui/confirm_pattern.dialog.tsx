import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { AppImage } from '@/core/ui/app_image';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import { LoginMethodEnum } from '../data/fast_login_method.model';
import { LocalAuthenticationController } from '../domain/local_authentication.controller';
import { type ConfirmationProps, useConfirmed } from './confirmation';
import { ConfirmationFrame } from './confirmation_frame';
import { PatternGrid } from './pattern_grid';

/** Asks for the pattern, or twice for a new one. */
export function ConfirmPatternDialog(props: ConfirmationProps) {
  const { verify } = props;
  const texts = useLocalizations();
  const controller = useController(getIt(LocalAuthenticationController));
  const goOn = useConfirmed(LoginMethodEnum.pattern, props);
  const isConfirming = verify || controller.patternConfirmStage;

  async function judge(drawing: readonly number[]) {
    if (!isConfirming) {
      controller.setConfirmPattern(drawing);
      return;
    }
    const isRight = verify ? controller.checkStoredPattern(drawing) : controller.checkPattern(drawing);
    if (isRight) await goOn('localAuthScreen.patternEnableSuccess');
  }

  return (
    <ConfirmationFrame
      title={texts.text(isConfirming ? 'localAuthScreen.confirmPattern' : 'localAuthScreen.enterPattern')}
      verify={verify}
      error={errorOf(controller)}
      onLeave={() => controller.resetPatternState()}
    >
      <PatternGrid
        onStart={() => controller.startPattern()}
        onDrawn={(drawing) => void judge(drawing).catch(Utils.logFailure)}
        isWrong={controller.patternError}
      />
      <div className="mb-auto min-h-48">{!verify && <ResetButton />}</div>
    </ConfirmationFrame>
  );

  function errorOf({ patternError, viewState }: LocalAuthenticationController) {
    if (patternError) return texts.text('localAuthScreen.incorrectPattern');
    if (viewState === ViewState.error) return texts.text('localAuthScreen.errorMessage');
  }
}

function ResetButton() {
  const texts = useLocalizations();
  const controller = useController(getIt(LocalAuthenticationController));
  if (controller.viewState === ViewState.busy) return <LoadingIndicator className="text-white" />;
  return (
    <button
      type="button"
      className="flex min-h-48 items-center gap-8 px-16 font-semibold"
      onClick={() => controller.resetPatternState()}
    >
      <AppImage asset="assets/images/reload.svg" className="size-24" />
      {texts.text('localAuthScreen.reset')}
    </button>
  );
}
