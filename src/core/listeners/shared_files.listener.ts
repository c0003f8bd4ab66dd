import { platform } from '@/platform/platform';
import { EventStream } from '@/utils/event_stream';
import * as Utils from '@/utils/utils';
import { sessionManager } from '../session/session_manager';

/** Another application has handed over files: they wait in the session until home takes them. */
export const sharedFilesArrived = new EventStream<void>();

function keep(files: readonly File[]) {
  if (files.length === 0) return;
  void Utils.log(`Shared: ${files.map(({ name }) => name).join(', ')}`);
  sessionManager.sharedFiles = files;
  sharedFilesArrived.add();
}

export async function startSharedFilesListener() {
  platform.sharedFiles.files.listen(keep);
  keep(await platform.sharedFiles.getInitialFiles());
}
