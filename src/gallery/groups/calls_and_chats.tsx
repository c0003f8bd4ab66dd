import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { Call } from '@/features/calls/domain/call';
import { CallState } from '@/features/calls/domain/call_state';
import { CallQuality, CallStatistics } from '@/features/calls/domain/call_statistics';
import { WebRTCController } from '@/features/calls/domain/webrtc.controller';
import { page } from '@/features/calls/ui/call.screen';
import { CallQualityIndicatorWidget } from '@/features/calls/ui/call_quality_indicator.widget';
import { ChooseCallMethodDialog } from '@/features/calls/ui/choose_call_method.dialog';
import { ChatMessageModel } from '@/features/chat/data/chat_message.model';
import type { ChatController } from '@/features/chat/domain/chat.controller';
import { ChatMessageWidget } from '@/features/chat/ui/chat_message.widget';
import { ChatSharingOptionsDialog } from '@/features/chat/ui/chat_sharing_options.dialog';
import { ContactModel } from '@/models/contact.model';
import type { Group } from '../group';

const contact = new ContactModel({ name: 'Maria Santos', username: 'maria', imgUrl: '', idChat: 1 });

/** The screen of a call, as it is in this state. */
const showCall = (callState: CallState) => () => {
  const calls = getIt(WebRTCController);
  calls.call = Object.assign(new Call(calls, contact), { callState, callDurationSeconds: 83 });
  return rootNavigator.push({ page: async () => ({ Screen: page().Screen }) });
};

const controller = {
  voices: { playingMessageId: 3, playbackProgress: { positionMs: 75_000, durationMs: 100_000 } },
} as unknown as ChatController;

const content = [
  { message: 'Good morning! How did you sleep?' },
  { message: '', idAttachment: 1, attachmentName: 'laboratory results of this spring.pdf' },
  { message: '', idAttachment: 2, attachmentName: 'voice.m4a' },
  { message: '', idAttachment: 3, attachmentName: 'voice.m4a' },
];

const messages = (isOutgoing: boolean) => (
  <div className={`flex flex-col ${isOutgoing ? 'items-end' : 'items-start'}`}>
    {content.map((values, index) => (
      <ChatMessageWidget
        key={values.attachmentName ?? values.message}
        message={new ChatMessageModel({ idChatMessage: index, dateSend: '', username: 'maria', ...values })}
        controller={controller}
        isOutgoing={isOutgoing}
        isFirst={index === 0}
        isLast={index === content.length - 1}
      />
    ))}
  </div>
);

export default {
  specimens: {
    'The quality of a call': (
      <div className="bg-dark-blue">
        {Object.values(CallQuality).map((callQuality) => (
          <CallQualityIndicatorWidget
            key={callQuality}
            statistics={Object.assign(new CallStatistics(), { callQuality, incomingKbps: 640 })}
          />
        ))}
      </div>
    ),
    'Messages that have come: a text, a file, a voice, one that is heard': messages(false),
    'Messages that were sent': messages(true),
  },
  dialogs: {
    'How to reach somebody': () =>
      rootNavigator.showDialog(() => <ChooseCallMethodDialog contact={contact} />, { transition: 'panel' }),
    'What to attach': () =>
      rootNavigator.showDialog(() => <ChatSharingOptionsDialog />, { transition: 'panel' }),
    'Somebody calls': showCall(CallState.incomingCall),
    'It rings at the other one': showCall(CallState.ringing),
    'A call by voice': showCall(CallState.inCall),
    'Nobody has answered': showCall(CallState.notAnswered),
    'Somebody was told of a call': showCall(CallState.remoteNotified),
  },
} satisfies Group;
