import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { ErrorReportingController } from '@/core/errors/error_reporting.controller';
import { useRoute } from '@/core/navigation/route_context';
import { AlertAction, AlertCard } from '@/core/ui/alert_card';
import * as Utils from '@/utils/utils';
import { WearOsErrorType } from '../data/wear_os_error_type.enum';

/** Says why nothing reached the watch, and offers to report it. */
export function WearOsErrorDialog({ type }: { type: WearOsErrorType }) {
  const texts = useLocalizations();
  const route = useRoute();
  const [reporting] = useState(
    () => new ErrorReportingController(`WearOsErrorType.${type}`, { isSilent: true }),
  );
  const message = type === WearOsErrorType.unsupported ? 'synchronizeUnsupported' : 'synchronizeReportError';

  function report() {
    reporting.sendReport().catch(Utils.logFailure);
    route.close();
  }
  return (
    <AlertCard title={texts.text('core.error')} message={texts.text(`settingsScreen.${message}`)}>
      <AlertAction label="core.close" onTap={() => route.close()} />
      <AlertAction label="settingsScreen.reportError" onTap={report} />
    </AlertCard>
  );
}
