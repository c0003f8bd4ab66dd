import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { LabelledRoundButton } from '@/core/ui/labelled_round_button';
import type { ContactModel } from '@/models/contact.model';
import * as Utils from '@/utils/utils';
import { placeCall } from './place_call';

/** Asks how to reach a contact. */
export function ChooseCallMethodDialog({ contact }: { contact: ContactModel }) {
  const texts = useLocalizations();
  const route = useRoute();

  /** Whoever keeps the microphone to themselves can still choose the chat. */
  const call = (withVideo: boolean) =>
    void placeCall(contact, { withVideo })
      .then((isCalling) => isCalling && route.close())
      .catch(Utils.logFailure);

  function openChat() {
    route.close();
    rootNavigator.pushNamed('/chat_screen', { contactKey: contact }).catch(Utils.logFailure);
  }

  return (
    <section className="absolute inset-x-0 bottom-0 rounded-t-30 bg-white px-20 pt-24 pb-[max(calc(var(--unit)*24),env(safe-area-inset-bottom))]">
      <h2 className="pb-24 text-center text-18 leading-tight">
        <span className="block font-bold wrap-anywhere">{contact.name}</span>
        {texts.text('callMethodDialog.contactBy')}
      </h2>
      <div className="grid grid-fit-104 items-start text-16">
        <LabelledRoundButton
          asset="assets/images/call.svg"
          label={texts.text('callMethodDialog.audio')}
          colors="bg-readable-green text-white"
          onTap={() => call(false)}
        />
        <LabelledRoundButton
          asset="assets/images/video-call.svg"
          label={texts.text('callMethodDialog.video')}
          colors="bg-readable-blue text-white"
          onTap={() => call(true)}
        />
        <LabelledRoundButton
          asset="assets/images/chat.svg"
          label={texts.text('callMethodDialog.chat')}
          colors="bg-alt-dark-blue text-white"
          onTap={openChat}
        />
      </div>
    </section>
  );
}
