import { useLocalizations } from '../domain/use_controller';
import type { TextKey } from '../localization/text_key';
import { useRoute } from '../navigation/route_context';
import { AppImage } from './app_image';

/** The texts of a question: its "message", and "remove" and "cancel" on the buttons. */
type QuestionPrefix = {
  [Key in TextKey]: Key extends `${infer Prefix}.remove`
    ? `${Prefix}.message` | `${Prefix}.cancel` extends TextKey
      ? Prefix
      : never
    : never;
}[TextKey];

/** Asks before something is deleted. Closes with true for "delete"; everything else means "keep". */
export function DeleteDialog({ prefix }: { prefix: QuestionPrefix }) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <section className="absolute inset-x-8 inset-y-0 m-auto flex h-174 flex-col justify-between rounded-16 border border-border-grey bg-white p-12">
      <header className="flex items-start gap-8 pl-48">
        <h2 className="grow pt-12 text-center font-bold text-16">{texts.text(`${prefix}.message`)}</h2>
        <button
          type="button"
          className="grid size-48 shrink-0 place-items-center text-dark-blue/60"
          aria-label={texts.text('core.close')}
          onClick={() => route.close(false)}
        >
          <AppImage asset="assets/images/close.svg" className="size-24" />
        </button>
      </header>
      <div className="flex justify-between">
        <ButtonDeleteDialogWidget prefix={prefix} isRemove={false} />
        <ButtonDeleteDialogWidget prefix={prefix} isRemove />
      </div>
    </section>
  );
}

interface ButtonDeleteDialogWidgetProps {
  prefix: QuestionPrefix;
  isRemove: boolean;
}

/** One of the two answers. */
export function ButtonDeleteDialogWidget({ prefix, isRemove }: ButtonDeleteDialogWidgetProps) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <button
      type="button"
      className={`flex min-h-48 items-center gap-8 px-12 font-semibold text-16 ${isRemove ? 'text-readable-blue' : 'text-dark-blue/75'}`}
      onClick={() => route.close(isRemove)}
    >
      <AppImage
        asset={isRemove ? 'assets/images/delete.svg' : 'assets/images/close.svg'}
        className="size-24"
      />
      {texts.text(`${prefix}.${isRemove ? 'remove' : 'cancel'}`)}
    </button>
  );
}
