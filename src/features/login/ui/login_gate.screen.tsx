import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard } from '@/core/navigation/route_context';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import type { StartGateController } from '../domain/start_gate.controller';
import { UpdateDialog } from './update.dialog';

/** Seen only while it is decided which screen a starting person gets. */
export function LoginScreenGate() {
  useBackGuard(refuseBack);
  return (
    <main className="h-full">
      <LoadingIndicator />
    </main>
  );
}

export function openGate(gate: StartGateController) {
  let isOpen = true;
  const pass = async () => {
    await offerUpdate(gate);
    const next = await gate.next();
    if (isOpen) rootNavigator.replaceNamed(next).catch(Utils.logFailure);
  };
  pass().catch(Utils.logFailure);
  return () => {
    isOpen = false;
  };
}

/** A required update never lets anybody past. */
async function offerUpdate(gate: StartGateController) {
  const { update } = gate;
  if (!update) return;
  await rootNavigator.showDialog(() => <UpdateDialog gate={gate} isRequired={update === 'required'} />, {
    isDismissible: false,
  });
}
