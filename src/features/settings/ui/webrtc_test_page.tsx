import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { useRouteController } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { AppImage } from '@/core/ui/app_image';
import { LoadingLocalizedErrorMessage } from '@/core/ui/loading_error_message';
import * as Utils from '@/utils/utils';
import { SettingsController } from '../domain/settings.controller';
import { expectedWaysOut } from '../domain/web_rtc_self_test';

/** Shows whether the phone is ready for calls. */
export function SettingsWebrtcTestWidget() {
  const texts = useLocalizations();
  const controller = useRouteController(SettingsController);
  const { viewState, videoAvailable, audioAvailable, testResult } = controller;
  const isExpected = expectedWaysOut();
  return (
    <div className="flex flex-col gap-20">
      <p>{texts.text('settingsScreen.webrtcTest.content.description')}</p>
      <p>{texts.text('settingsScreen.webrtcTest.content.disclaimer')}</p>
      <AppButtonWidget
        text={texts.text('settingsScreen.webrtcTest.content.start')}
        isLoading={viewState === ViewState.busy}
        onTap={() => void controller.executeWebRTCTest().catch(Utils.logFailure)}
      />
      {viewState === ViewState.error ? (
        <LoadingLocalizedErrorMessage />
      ) : (
        <ul className="flex flex-col gap-16" aria-live="polite">
          <Finding label="settingsScreen.webrtcTest.content.camera" isGood={videoAvailable} />
          <Finding label="settingsScreen.webrtcTest.content.microphone" isGood={audioAvailable} />
          {isExpected.turn && (
            <Finding label="settingsScreen.webrtcTest.content.turn" isGood={testResult?.hasTurn} />
          )}
          {isExpected.stun && (
            <Finding label="settingsScreen.webrtcTest.content.stun" isGood={testResult?.hasStun} />
          )}
        </ul>
      )}
    </div>
  );
}

/** Nothing is said of what has not been tested. */
function Finding({ label, isGood }: { label: TextKey; isGood: boolean | null | undefined }) {
  const texts = useLocalizations();
  if (isGood === null || isGood === undefined) return null;
  return (
    <li className="flex items-center justify-center gap-8 font-semibold text-16">
      {texts.text(label)}:
      <AppImage
        asset={isGood ? 'assets/images/option-selected.svg' : 'assets/images/error.svg'}
        className={`size-24 ${isGood ? 'text-good-green' : 'text-error-red'}`}
        label={texts.text(`settingsScreen.webrtcTest.content.${isGood ? 'works' : 'fails'}`)}
      />
    </li>
  );
}
