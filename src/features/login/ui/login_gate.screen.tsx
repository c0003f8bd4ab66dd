import { ViewState } from '@/core/domain/base_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import { StartGateController } from '../domain/start_gate.controller';
import { StartFailure } from './start_failure';
import { UpdateDialog } from './update.dialog';

export const page = (): Page => {
  const gate = new StartGateController();
  return { Screen: LoginScreenGate, controller: gate, whileOpen: () => openGate(gate) };
};

/** Seen only while it is decided which screen a starting person gets. */
function LoginScreenGate() {
  const gate = useRouteController(StartGateController);
  useBackGuard(refuseBack);
  return (
    <main className="h-full">
      {gate.viewState === ViewState.error ? (
        <StartFailure onRetry={() => pass(gate)} />
      ) : (
        <LoadingIndicator />
      )}
    </main>
  );
}

function openGate(gate: StartGateController) {
  void pass(gate);
  return () => {
    gate.isOpen = false;
  };
}

/** Leads on to the first screen that the person may see. */
async function pass(gate: StartGateController) {
  gate.setState(ViewState.busy);
  try {
    await sessionManager.serverSelected;
    await offerUpdate(gate);
    const { fastLogin } = gate;
    if (fastLogin) {
      const { askForFastLogin } = await import('@/features/fast_login/ui/open_confirmation');
      if (gate.isOpen) await askForFastLogin(fastLogin);
      return;
    }
    const next = await gate.next();
    await rootNavigator.nothingElseIsOpen();
    // The server may have ended the session, or a link opened something else meanwhile.
    if (gate.isOpen) openNext(next);
  } catch (error) {
    Utils.logFailure(error);
    gate.setState(ViewState.error);
  }
}

/** A required update never lets anybody past. */
async function offerUpdate(gate: StartGateController) {
  const { update } = gate;
  if (!update) return;
  await rootNavigator.showDialog(() => <UpdateDialog gate={gate} isRequired={update === 'required'} />, {
    isDismissible: false,
  });
}

function openNext(next: Awaited<ReturnType<StartGateController['next']>>) {
  const opened =
    next === '/terms_of_use_screen'
      ? rootNavigator.replaceNamed(next, { nextRouteKey: '/home_screen' })
      : rootNavigator.replaceNamed(next);
  opened.catch(Utils.logFailure);
}
