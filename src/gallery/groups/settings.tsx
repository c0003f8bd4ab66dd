import { rootNavigator } from '@/core/navigation/navigator';
import { ReleaseNotesDialog } from '@/features/app_update/ui/release_notes.dialog';
import { openErrorReport } from '@/features/settings/ui/error_reporting.dialog';
import type { Group } from '../group';

const notes = 'See which devices you measure with.\n\nTest whether your phone is ready for video calls.';

export default {
  dialogs: {
    'Report a problem': openErrorReport,
    'Release notes': () =>
      rootNavigator.showDialog(() => (
        <ReleaseNotesDialog title="What's new in version 1.3.0" notes={notes} />
      )),
    'Long release notes': () =>
      rootNavigator.showDialog(() => (
        <ReleaseNotesDialog title="What's new in version 1.3.0" notes={`${notes}\n\n`.repeat(15)} />
      )),
  },
} satisfies Group;
