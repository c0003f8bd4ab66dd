import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { MessageType } from '@/core/ui/message_type';
import { OpenChatAttachmentDialog } from '@/features/notes/ui/open_chat_attachment.dialog';
import { Attachment } from '@/models/attachment.model';
import type { ContactModel } from '@/models/contact.model';
import * as Utils from '@/utils/utils';
import { type ChatMessageModel, ChatMessageType } from '../data/chat_message.model';
import type { ChatController } from '../domain/chat.controller';
import type { VoiceMessages } from '../domain/voice_messages';

interface ChatMessageWidgetProps {
  message: ChatMessageModel;
  controller: ChatController;
  isOutgoing: boolean;
  /** Of its sender's group. */
  isFirst: boolean;
  isLast: boolean;
}

/** A group reads as one block, with its point at the top on the sender's side. */
function cornersOf({ isOutgoing, isFirst, isLast }: ChatMessageWidgetProps) {
  const full = 16;
  const slight = 4;
  const top = isFirst ? 0 : slight;
  const bottom = isLast ? full : slight;
  const corners = isOutgoing ? [full, top, bottom, full] : [top, full, full, bottom];
  return corners.map((corner) => `calc(var(--unit) * ${corner})`).join(' ');
}

export function ChatMessageWidget(props: ChatMessageWidgetProps) {
  const { message, controller, isOutgoing } = props;
  return (
    <div
      className={`mb-2 max-w-264 px-12 py-8 ${isOutgoing ? 'bg-main-blue/15' : 'bg-good-green/15'}`}
      style={{ borderRadius: cornersOf(props) }}
    >
      {message.type === ChatMessageType.message && (
        <p className="select-text whitespace-pre-wrap wrap-anywhere">{message.message}</p>
      )}
      {message.type === ChatMessageType.file && <FileView message={message} contact={controller.contact} />}
      {message.type === ChatMessageType.audio && <VoiceView message={message} voices={controller.voices} />}
    </div>
  );
}

function openFile(message: ChatMessageModel, { username }: ContactModel) {
  const { idAttachment, attachmentName, fullAttachmentUrl } = message;
  const attachment = new Attachment({ idAttachment, name: attachmentName, url: fullAttachmentUrl });
  void rootNavigator.showDialog(() => (
    <OpenChatAttachmentDialog attachment={attachment} contactName={username} />
  ));
}

const FileView = ({ message, contact }: { message: ChatMessageModel; contact: ContactModel }) => (
  <button
    type="button"
    className="flex min-h-40 items-center gap-8 text-left font-semibold wrap-anywhere"
    onClick={() => openFile(message, contact)}
  >
    <AppImage asset="assets/images/file.svg" className="size-28 text-readable-blue" />
    {message.attachmentName}
  </button>
);

const two = (value: number) => String(value).padStart(2, '0');
const clock = (ms: number) => `${two(Math.floor(ms / 60_000))}:${two(Math.floor(ms / 1000) % 60)}`;

function VoiceView({ message, voices }: { message: ChatMessageModel; voices: VoiceMessages }) {
  const texts = useLocalizations();
  const { idChatMessage } = message;
  const isPlaying = voices.playingMessageId === idChatMessage;
  const { positionMs, durationMs } = voices.playbackProgress;
  const share = isPlaying && durationMs > 0 ? positionMs / durationMs : 0;

  async function toggle() {
    if (await voices.playPauseAudioMessage(message)) return;
    await Utils.showMessageDialog(texts.text('chatScreen.error.loadingAudio'), MessageType.error);
  }

  return (
    <button
      type="button"
      className="flex h-40 w-200 items-center gap-8"
      aria-label={texts.text(isPlaying ? 'chatScreen.stop' : 'chatScreen.play')}
      onClick={() => void toggle().catch(Utils.logFailure)}
    >
      {voices.downloadingMessageId === idChatMessage ? (
        <span className="w-28">
          <LoadingIndicator size={24} />
        </span>
      ) : (
        <AppImage
          asset={isPlaying ? 'assets/images/stop.svg' : 'assets/images/icon-play.svg'}
          className="size-28 text-readable-blue"
        />
      )}
      <span className="h-6 grow overflow-hidden rounded-6 bg-main-blue/30">
        <span className="block h-full bg-readable-blue" style={{ width: `${share * 100}%` }} />
      </span>
      <span className="text-14 tabular-nums">{isPlaying ? clock(positionMs) : '--:--'}</span>
    </button>
  );
}
