import { ConfigHolder } from '@/core/configuration/config_holder';
import { useLocalizations } from '@/core/domain/use_controller';
import { appLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { ReleaseNotesController } from '../domain/release_notes.controller';

/** After an update, shows what is new in it. */
export async function showReleaseNotes() {
  const controller = new ReleaseNotesController();
  if (!(await controller.checkAppVersion(appLocalizations.currentLanguage))) return;
  const title = appLocalizations.textWithVariables('releaseNoteDialog.title', {
    'X.Y.ZZ': ConfigHolder.appVersion,
  });
  await rootNavigator.showDialog(
    () => <ReleaseNotesDialog title={title} notes={controller.releaseNotes!} />,
    { isDismissible: false },
  );
  await controller.setLastAppVersion();
}

export function ReleaseNotesDialog({ title, notes }: { title: string; notes: string }) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <section className="absolute inset-x-30 inset-y-0 m-auto flex h-fit max-h-[80%] flex-col rounded-20 bg-white px-24 pt-24 pb-8">
      <h2 className="pb-12 font-semibold text-16">{title}</h2>
      <p className="min-h-0 overflow-y-auto whitespace-pre-line text-14">{notes}</p>
      <button
        type="button"
        className="min-h-48 self-end px-12 font-semibold text-16 text-readable-blue"
        onClick={() => route.close()}
      >
        {texts.text('core.close')}
      </button>
    </section>
  );
}
