import { useEffect, useState } from 'react';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { sessionManager } from '@/core/session/session_manager';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import { LoginController } from '../domain/login.controller';
import { EnvironmentDialog } from './environment_dialog';

/** How long the picker waits for the operator's latest settings. */
const patienceMs = 1000;

/** The name of the chosen server instance; a tap lets the person choose another. */
export function ServerConfigInstancesSelector() {
  const texts = useLocalizations();
  const route = useRoute();
  const controller = useController(getIt(LoginController));
  const [isOpening, setOpening] = useState(false);

  const name = controller.selectedInstance?.name ?? texts.text('environmentDialog.instance');

  async function choose() {
    setOpening(true);
    await Utils.atMost(patienceMs, ConfigHolder.renewOperatorsSettings(), undefined).finally(() =>
      setOpening(false),
    );
    // Whoever has started to sign in meanwhile stays with the server that they saw.
    if (!route.isClosing && controller.viewState !== ViewState.busy) await chooseInstance(controller);
  }
  const open = () => void choose().catch(Utils.logFailure);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the login opens.
  useEffect(() => {
    // None has been chosen yet, or the operator offers the chosen one no more.
    const isMissing = !ConfigHolder.instance && ConfigHolder.currentConfig.instances.length > 0;
    if (isMissing) open();
  }, []);

  return (
    <button
      type="button"
      className="min-h-48 px-16 font-semibold text-14 text-readable-blue disabled:opacity-40"
      disabled={controller.viewState === ViewState.busy}
      aria-busy={isOpening}
      aria-label={isOpening ? name : undefined}
      onClick={isOpening ? undefined : open}
    >
      {isOpening ? <LoadingIndicator size={24} /> : name}
    </button>
  );
}

async function chooseInstance(controller: LoginController) {
  const { instances } = ConfigHolder.currentConfig;
  const current = controller.selectedInstance ?? instances[0];
  const chosenName = await rootNavigator.showDialog<string>(
    () => (
      <EnvironmentDialog
        instanceNames={instances.map(({ name }) => name)}
        currentInstanceName={current?.name ?? ''}
      />
    ),
    { isDismissible: false, transition: 'panel' },
  );
  const chosen = instances.find(({ name }) => name === chosenName);
  if (!chosen) return;
  await sessionManager.selectServer(chosen.name);
  controller.setSelectedInstitution(chosen);
}
