import { useEffect } from 'react';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';
import { LoginController } from '../domain/login.controller';
import { EnvironmentDialog } from './environment_dialog';

/** The name of the chosen server instance; a tap lets the person choose another. */
export function ServerConfigInstancesSelector() {
  const texts = useLocalizations();
  const controller = useController(getIt(LoginController));

  useEffect(() => {
    // None has been chosen yet, or the operator offers the chosen one no more.
    const isMissing = !ConfigHolder.instance && ConfigHolder.currentConfig.instances.length > 0;
    if (isMissing) chooseInstance(controller).catch(Utils.logFailure);
  }, [controller]);

  return (
    <button
      type="button"
      className="min-h-48 px-16 font-semibold text-14 text-readable-blue"
      onClick={() => void chooseInstance(controller).catch(Utils.logFailure)}
    >
      {controller.selectedInstance?.name ?? texts.text('environmentDialog.instance')}
    </button>
  );
}

const patienceMs = 1000;

async function chooseInstance(controller: LoginController) {
  await Utils.atMost(patienceMs, ConfigHolder.renewOperatorsSettings(), undefined);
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
