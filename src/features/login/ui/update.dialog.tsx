import { useId, useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { refuseBack, useBackGuard, useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import * as Utils from '@/utils/utils';
import type { StartGateController } from '../domain/start_gate.controller';

interface UpdateDialogProps {
  gate: StartGateController;
  isRequired: boolean;
}

/** Leads to the new version; only a recommended update can be put off. */
export function UpdateDialog({ gate, isRequired }: UpdateDialogProps) {
  const texts = useLocalizations();
  const route = useRoute();
  const titleId = useId();
  const [isStarting, setStarting] = useState(false);
  const [isMissing, setMissing] = useState(false);
  useBackGuard(refuseBack);

  async function update() {
    setStarting(true);
    setMissing(!(await gate.startUpdate()));
    setStarting(false);
  }

  async function putOff() {
    await gate.putUpdateOff();
    route.close();
  }

  return (
    <section
      className="absolute inset-x-20 top-1/2 flex max-h-full -translate-y-1/2 flex-col gap-16 overflow-y-auto rounded-20 bg-white p-24 text-center"
      aria-labelledby={titleId}
    >
      <h1 id={titleId} className="font-bold text-20">
        {texts.text(isRequired ? 'loginScreen.appUpdateTitleRequired' : 'loginScreen.appUpdateTitle')}
      </h1>
      <p>
        {texts.text(isRequired ? 'loginScreen.appUpdateMessageRequired' : 'loginScreen.appUpdateMessage')}
      </p>
      <p className="text-alert empty:hidden" role="status">
        {isMissing && texts.text('loginScreen.appUpdateMissing')}
      </p>
      <AppButtonWidget
        text={texts.text('loginScreen.appUpdateUpdate')}
        isLoading={isStarting}
        onTap={() => void update().catch(Utils.logFailure)}
      />
      {!isRequired && (
        <AppButtonWidget text={texts.text('loginScreen.appUpdateLater')} outlined onTap={putOff} />
      )}
    </section>
  );
}
