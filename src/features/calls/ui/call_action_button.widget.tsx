import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import type { TextKey } from '@/core/localization/text_key';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { ContactController } from '@/features/contacts/domain/contact.controller';
import type { ImageAsset } from '@/resources/image_assets';
import * as Utils from '@/utils/utils';
import { WebRTCController } from '../domain/webrtc.controller';

/** What the person can do during a call, in a row. */
export function CallActionButtonWidget() {
  const calls = useController(getIt(WebRTCController));
  const contacts = useController(getIt(ContactController));
  const { media, contact } = calls;
  const { isMicMuted, videoPaused, showLocalVideo } = media;
  const isSoundOff = media.remote.isMuted;

  function openChat() {
    const contactKey = contacts.getContact(contact?.idEntity ?? null, contact?.username) ?? contact;
    if (contactKey) rootNavigator.pushNamed('/chat_screen', { contactKey }).catch(Utils.logFailure);
  }

  return (
    <div className="grid grid-cols-6 gap-2 px-6">
      <ControlButton
        icon={isMicMuted ? 'assets/images/mic-off.svg' : 'assets/images/mic.svg'}
        label="call.button.audio"
        isOn={!isMicMuted}
        onTap={() => media.toggleAudio()}
      />
      <ControlButton
        icon={videoPaused ? 'assets/images/video-call-off.svg' : 'assets/images/video-call.svg'}
        label={videoPaused ? 'call.button.enableCamera' : 'call.button.disableCamera'}
        disabled={!media.hasCamera}
        onTap={() => media.toggleVideo()}
      />
      {media.remote.sharedScreen ? (
        <ControlButton
          icon={showLocalVideo ? 'assets/images/video-call.svg' : 'assets/images/video-call-off.svg'}
          label={showLocalVideo ? 'call.button.hideLocal' : 'call.button.showLocal'}
          onTap={() => media.toggleShowLocalVideo()}
        />
      ) : (
        <ControlButton
          icon="assets/images/switch-camera.svg"
          label="call.button.switchCamera"
          disabled={!showLocalVideo}
          onTap={() => void media.switchCamera().catch(Utils.logFailure)}
        />
      )}
      <ControlButton
        icon="assets/images/end-call.svg"
        label="call.button.hangUp"
        colors="bg-error-red text-white"
        onTap={() => calls.leaveCall()}
      />
      <ControlButton
        icon={isSoundOff ? 'assets/images/speaker-off.svg' : 'assets/images/speaker.svg'}
        label="call.button.speaker"
        isOn={!isSoundOff}
        onTap={() => media.remote.setMuted(!isSoundOff)}
      />
      <ControlButton
        icon="assets/images/chat.svg"
        label="callMethodDialog.chat"
        disabled={calls.isLocked}
        onTap={openChat}
      />
    </div>
  );
}

interface ControlButtonProps {
  icon: ImageAsset;
  label: TextKey;
  /** For a switch whose label stays the same. */
  isOn?: boolean;
  disabled?: boolean;
  colors?: string;
  onTap: () => void;
}

function ControlButton({ icon, label, isOn, disabled, colors, onTap }: ControlButtonProps) {
  const texts = useLocalizations();
  return (
    <button
      type="button"
      className="min-w-0 self-start text-center font-semibold text-12 text-dark-blue leading-tight disabled:opacity-40"
      aria-pressed={isOn}
      disabled={disabled}
      onClick={onTap}
    >
      <span
        className={`mx-auto mb-4 grid size-48 place-items-center rounded-48 ${colors ?? 'bg-main-blue/15 text-readable-blue'}`}
      >
        <AppImage asset={icon} className="size-24" />
      </span>
      {texts.text(label)}
    </button>
  );
}
