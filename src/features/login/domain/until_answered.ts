import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { sessionLifecycle } from '@/core/listeners/lifecycle.listener';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';

/** Asks now, and again whenever a network or the person comes back, until there is an answer or the session ends. */
export function untilAnswered(ask: () => Promise<boolean>) {
  let isAsking = false;
  const stop = () => {
    for (const end of endings) end();
  };
  const attempt = async () => {
    if (isAsking) return;
    isAsking = true;
    const isAnswered = await ask().finally(() => {
      isAsking = false;
    });
    if (isAnswered) stop();
  };
  const again = () => void attempt().catch(Utils.logFailure);
  const endings = [
    sessionManager.onLogOut(stop),
    connectivityManager.connectivityChangedStream.listen((isConnected) => isConnected && again()),
    sessionLifecycle.listen((state) => state === 'resumed' && again()),
  ];
  again();
}
