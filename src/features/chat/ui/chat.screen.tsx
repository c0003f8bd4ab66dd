import { useConnectivity } from '@/core/connectivity/use_connectivity';
import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { appLocalizations } from '@/core/localization/app_localizations';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { announce } from '@/core/ui/announcer';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { BackButtonAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { RoundButton } from '@/core/ui/round_button';
import { isActive } from '@/features/calls/domain/call_state';
import { WebRTCController } from '@/features/calls/domain/webrtc.controller';
import { placeCall } from '@/features/calls/ui/place_call';
import { ContactController } from '@/features/contacts/domain/contact.controller';
import { usePresence } from '@/features/contacts/ui/presence';
import type { ContactModel } from '@/models/contact.model';
import { together } from '@/utils/event_stream';
import * as Utils from '@/utils/utils';
import { ChatController } from '../domain/chat.controller';
import { ChatMessagesWidget } from './chat_messages.widget';
import { ChatTextBoxWidget } from './chat_text_box.widget';

interface ChatArguments {
  contactKey: ContactModel;
  /** It stands in a patient's record, whose head says with whom the carer writes. */
  isPatientTab?: boolean;
}

export function page({ contactKey, isPatientTab = false }: ChatArguments): Page {
  const controller = new ChatController(contactKey);
  return {
    Screen: isPatientTab ? ChatTab : ChatScreen,
    controller,
    whileOpen: () => readOut(controller),
  };
}

/** Only what is new: a screen reader finds the rest where it stands. */
function readOut({ arrivals, departures, contact: { name } }: ChatController) {
  return together(
    arrivals.listen(({ isAudioMessage, searchedText }) =>
      announce(`${name}: ${isAudioMessage ? appLocalizations.text('chatScreen.play') : searchedText}`),
    ),
    departures.listen(() => announce(appLocalizations.text('chatScreen.sent'))),
  );
}

/** Writing with one contact. */
function ChatScreen() {
  const controller = useRouteController(ChatController);
  return (
    <main className="flex h-full flex-col bg-white">
      <ChatHeader contact={controller.contact} />
      <ChatBody controller={controller} />
    </main>
  );
}

function ChatTab() {
  const controller = useRouteController(ChatController);
  return (
    <div className="flex h-full flex-col">
      <ChatBody controller={controller} />
    </div>
  );
}

function ChatBody({ controller }: { controller: ChatController }) {
  const texts = useLocalizations();
  const { messages, searchTerm, viewState } = controller;
  if (viewState === ViewState.error && messages.length === 0) {
    return <LoadingFailure onRetry={() => controller.getChatMessages()} />;
  }
  return (
    <>
      <div className="px-16 pt-8 empty:hidden">
        <CustomSearchBar
          hint={texts.text('contactScreen.searchHintText')}
          visible={messages.length > 0}
          initialText={searchTerm}
          onChanged={(text) => controller.setSearchTerm(text)}
        />
      </div>
      <ChatMessagesWidget controller={controller} />
      <ChatTextBoxWidget controller={controller} />
    </>
  );
}

function ChatHeader({ contact }: { contact: ContactModel }) {
  const texts = useLocalizations();
  const { callState } = useController(getIt(WebRTCController));
  const isOnline = useConnectivity();
  const contacts = useController(getIt(ContactController));
  // The list follows who is there.
  const current = contacts.getContact(contact.idEntity, contact.username) ?? contact;
  const presence = usePresence(current.state);
  const call = (withVideo: boolean) => void placeCall(current, { withVideo }).catch(Utils.logFailure);
  return (
    <header className="flex items-center gap-8 bg-main-blue/15 px-16 pt-[max(calc(var(--unit)*8),env(safe-area-inset-top))] pb-8">
      <BackButtonAppBarWidget />
      <CircleAuthorizedImage path={current.picturePath} size={40} />
      <div className="min-w-0 grow leading-tight">
        <h1 className="font-bold wrap-anywhere">{current.name}</h1>
        <p className="text-14">{presence && texts.text(presence.text)}</p>
      </div>
      {isOnline && current.isReachable && !isActive(callState) && (
        <>
          <RoundButton
            asset="assets/images/call.svg"
            label={texts.text('callMethodDialog.audio')}
            onTap={() => call(false)}
          />
          <RoundButton
            asset="assets/images/video-call.svg"
            label={texts.text('callMethodDialog.video')}
            onTap={() => call(true)}
          />
        </>
      )}
    </header>
  );
}
