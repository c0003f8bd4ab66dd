import { useLocalizations } from '../domain/use_controller';
import type { TextKey } from '../localization/text_key';
import { useRoute } from '../navigation/route_context';

interface PermissionsDialogWidgetProps {
  titleKey: TextKey;
  messageKey: TextKey;
}

/**
 * Says what a permission is for, before the phone asks for it. Closes with true to go on; everything else means
 * that the phone is not to ask.
 */
export function PermissionsDialogWidget({ titleKey, messageKey }: PermissionsDialogWidgetProps) {
  const texts = useLocalizations();
  const route = useRoute();
  const answer = (label: TextKey, isAccepted: boolean) => (
    <button
      type="button"
      className="min-h-48 px-12 font-semibold text-16 text-readable-blue"
      onClick={() => route.close(isAccepted)}
    >
      {texts.text(label)}
    </button>
  );

  return (
    <section className="absolute inset-x-30 inset-y-0 m-auto flex h-fit max-h-full flex-col overflow-y-auto rounded-20 bg-white px-24 pt-24 pb-8">
      <h2 className="pb-8 font-semibold text-14">{texts.text(titleKey)}</h2>
      <p>{texts.text(messageKey)}</p>
      <div className="flex justify-end gap-8 pt-16">
        {answer('core.close', false)}
        {answer('loginScreen.continue', true)}
      </div>
    </section>
  );
}
