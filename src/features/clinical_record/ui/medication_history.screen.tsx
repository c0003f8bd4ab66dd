import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { NextPage } from '@/core/ui/next_page';
import * as Utils from '@/utils/utils';
import { MedicationHistoryController } from '../domain/medication_history.controller';
import { MedicationCardWidget } from './medication_card.widget';

export const page = (): Page => ({
  Screen: MedicationHistoryScreen,
  controller: new MedicationHistoryController(),
});

/** What somebody takes and has taken. */
function MedicationHistoryScreen() {
  const texts = useLocalizations();
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget
        title={texts.text('medicationHistoryScreen.title')}
        subtitle={sessionManager.selectedPatient?.name}
        leading={<BackButtonAppBarWidget />}
      />
      <div className="min-h-0 grow overflow-y-auto">
        <Medications />
      </div>
    </main>
  );
}

function Medications() {
  const texts = useLocalizations();
  const controller = useRouteController(MedicationHistoryController);
  const { viewState, items } = controller;
  if (viewState === ViewState.busy) return <LoadingIndicator />;
  if (viewState === ViewState.error) {
    return <LoadingFailure onRetry={() => void controller.load().catch(Utils.logFailure)} />;
  }
  if (items.length === 0) {
    const suffix = sessionManager.selectedPatient ? 'Patient' : '';
    const message = texts.text(`clinicalDataScreen.noMedications${suffix}`);
    return <LoadingErrorMessage message={message} topPadding={48} />;
  }
  return (
    <div className="px-20 pt-8">
      {items.map((medication, index) => (
        <MedicationCardWidget key={medication.medicationId ?? -index} medication={medication} />
      ))}
      <NextPage controller={controller} />
    </div>
  );
}
