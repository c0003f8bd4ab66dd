import { sharedFilesArrived } from '@/core/listeners/shared_files.listener';
import { sessionManager } from '@/core/session/session_manager';
import { NotesFunctions } from '@/features/notes/ui/notes_functions';
import * as Utils from '@/utils/utils';

/** While home is open, files that another application hands over become the attachments of a note. */
export function attachSharedFiles(): () => void {
  openNote();
  return sharedFilesArrived.listen(openNote);
}

function openNote() {
  const { sharedFiles } = sessionManager;
  if (!sharedFiles) return;
  sessionManager.sharedFiles = null;
  NotesFunctions.addNoteRouteGuard(sharedFiles).catch(Utils.logFailure);
}
