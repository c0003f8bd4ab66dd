import { platform } from '@/platform/platform';
import { EventStream } from '@/utils/event_stream';
import * as Utils from '@/utils/utils';
import { DatabaseHelper } from '../data/database_helper';
import { SessionState, sessionManager } from '../session/session_manager';

/** The application of a signed-in person has come to the front, or has left it: calls and contacts follow. */
export const sessionLifecycle = new EventStream<'resumed' | 'paused'>();

export function startLifecycleListener() {
  return platform.lifecycle.state.listen((state) => {
    void Utils.log(`App state changed: AppLifecycleState.${state}`);
    if (sessionManager.sessionState === SessionState.loggedOut) return;
    if (state === 'resumed' || state === 'paused') sessionLifecycle.add(state);
    if (state === 'paused') DatabaseHelper.closeDatabase().catch(Utils.logFailure);
  });
}
