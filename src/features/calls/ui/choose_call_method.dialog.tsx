import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AppImage } from '@/core/ui/app_image';
import type { ContactModel } from '@/models/contact.model';
import type { ImageAsset } from '@/resources/image_assets';
import * as Utils from '@/utils/utils';
import { placeCall } from './place_call';

/** Asks how to reach a contact. */
export function ChooseCallMethodDialog({ contact }: { contact: ContactModel }) {
  const texts = useLocalizations();
  const route = useRoute();

  /** Whoever keeps the camera to themselves can still choose the chat. */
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
      <h2 className="pb-24 text-center font-bold text-18">{texts.text('callMethodDialog.contactBy')}</h2>
      <div className="grid grid-cols-3">
        <CallOption
          icon="assets/images/call.svg"
          label="callMethodDialog.audio"
          color="bg-readable-green"
          onTap={() => call(false)}
        />
        <CallOption
          icon="assets/images/video-call.svg"
          label="callMethodDialog.video"
          color="bg-readable-blue"
          onTap={() => call(true)}
        />
        <CallOption
          icon="assets/images/chat.svg"
          label="callMethodDialog.chat"
          color="bg-alt-dark-blue"
          onTap={openChat}
        />
      </div>
    </section>
  );
}

interface CallOptionProps {
  icon: ImageAsset;
  label: TextKey;
  color: string;
  onTap: () => void;
}

function CallOption({ icon, label, color, onTap }: CallOptionProps) {
  const texts = useLocalizations();
  return (
    <button type="button" className="font-semibold text-16" onClick={onTap}>
      <span className={`mx-auto mb-8 grid size-64 place-items-center rounded-64 text-white ${color}`}>
        <AppImage asset={icon} className="size-32" />
      </span>
      {texts.text(label)}
    </button>
  );
}
