import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import { InputWidget } from '@/core/ui/input.widget';
import { MessageType } from '@/core/ui/message_type';
import * as Utils from '@/utils/utils';
import type { ChatController } from '../domain/chat.controller';

/** Where messages are written. */
export function ChatTextBoxWidget({ controller }: { controller: ChatController }) {
  const texts = useLocalizations();
  const { userMessage } = controller;

  function send() {
    if (controller.sendChatMessage()) return;
    Utils.showMessageDialog(texts.text('homeScreen.genericErrorMsg'), MessageType.error).catch(
      Utils.logFailure,
    );
  }

  return (
    <div className="mx-16 mt-8 mb-[max(calc(var(--unit)*12),env(safe-area-inset-bottom))] flex items-center rounded-30 border border-main-blue/45 p-4">
      <div className="min-w-0 grow">
        <InputWidget
          initialText={userMessage}
          hint={texts.text('chatScreen.writeMessage')}
          textInputAction="go"
          decoration="rounded-30"
          lines={1}
          onChanged={(text) => controller.setUserMessage(text)}
          onSubmitted={send}
        />
      </div>
      <button
        type="button"
        className="grid size-48 shrink-0 place-items-center rounded-48 bg-readable-blue text-white"
        aria-label={texts.text('chatScreen.send')}
        onClick={send}
      >
        <AppImage asset="assets/images/left-arrow.svg" className="size-28 rotate-180" />
      </button>
    </div>
  );
}
