import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { rootNavigator } from '@/core/navigation/navigator';
import { RippleEffectWidget } from '@/core/ui/animations';
import { AppImage } from '@/core/ui/app_image';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { AppColors } from '@/resources/app_colors';
import type { ImageAsset } from '@/resources/image_assets';
import * as Utils from '@/utils/utils';
import type { WebRTCController } from '../domain/webrtc.controller';

/** Somebody calls: who it is, and what can be answered. */
export function CallIncomingWidget({ calls }: { calls: WebRTCController }) {
  const texts = useLocalizations();
  const { contact } = calls;
  const answer = (withVideo: boolean) => void calls.acceptCall(withVideo).catch(Utils.logFailure);

  function reject() {
    calls.rejectCall();
    calls.closeCallScreen();
  }

  function answerInWriting() {
    const { isLocked } = calls;
    reject();
    if (contact && !isLocked) {
      rootNavigator.pushNamed('/chat_screen', { contactKey: contact }).catch(Utils.logFailure);
    }
  }

  return (
    <main className="flex h-full flex-col items-center justify-between overflow-hidden bg-white pt-40 pb-32">
      <div className="grid min-h-0 grow place-items-center">
        <RippleEffectWidget
          color={AppColors.mainBlue}
          child={<CircleAuthorizedImage path={contact?.picturePath ?? null} size={140} />}
        />
      </div>
      <h1 className="px-20 pb-40 text-center font-bold text-24">
        {contact?.name || texts.text('call.content.unknownCaller')}
      </h1>
      <div className="grid w-full grid-cols-4 gap-4 px-8">
        <AnswerButton
          label="call.button.rejectCall"
          colors="bg-error-red text-white"
          icon="assets/images/end-call.svg"
          onTap={reject}
        />
        <AnswerButton
          label="call.button.answerCall"
          colors="bg-good-green text-white"
          icon="assets/images/call.svg"
          onTap={() => answer(false)}
        />
        <AnswerButton
          label="call.button.answerWithVideo"
          colors="bg-readable-blue text-white"
          icon="assets/images/video-call.svg"
          onTap={() => answer(true)}
        />
        <AnswerButton
          label="call.button.messages"
          colors="bg-main-blue/15 text-readable-blue"
          icon="assets/images/chat.svg"
          onTap={answerInWriting}
        />
      </div>
    </main>
  );
}

interface AnswerButtonProps {
  label: TextKey;
  colors: string;
  icon: ImageAsset;
  onTap: () => void;
}

function AnswerButton({ label, colors, icon, onTap }: AnswerButtonProps) {
  const texts = useLocalizations();
  return (
    <button type="button" className="min-w-0 font-semibold text-14 leading-tight" onClick={onTap}>
      <span className={`mx-auto mb-8 grid size-64 place-items-center rounded-64 ${colors}`}>
        <AppImage asset={icon} className="size-32" />
      </span>
      {texts.text(label)}
    </button>
  );
}
