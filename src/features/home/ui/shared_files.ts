import { sharedFilesArrived } from '@/core/listeners/shared_files.listener';
import { type Destination, isAvailable, openDestination } from '@/core/navigation/destination';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';

/** While home is open, files that another application hands over become the attachments of a note. */
export function attachSharedFiles(): () => void {
  openNote();
  return sharedFilesArrived.listen(openNote);
}

function openNote() {
  const { sharedFiles } = sessionManager;
  if (!sharedFiles) return;
  const note: Destination = { route: '/add_note_screen', args: { attachmentsKey: sharedFiles } };
  if (!isAvailable(note)) return;
  sessionManager.sharedFiles = null;
  openDestination(note).catch(Utils.logFailure);
}
