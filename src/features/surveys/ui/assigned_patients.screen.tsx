import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { MessageType } from '@/core/ui/message_type';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import type { AvailableHelpVideo } from '@/features/help_material/data/available_help_video.model';
import { ItemPatientWidget, ItemType } from '@/features/patients/ui/item_patient.widget';
import type { AssignedPatientModel } from '@/features/sharing/data/assigned_patient.model';
import { FoundList } from '@/features/sharing/ui/catalogue';
import * as Utils from '@/utils/utils';
import type { AvailableSurveyModel } from '../data/available_survey.model';
import { AssignedPatientsController } from '../domain/assigned_patients.controller';

interface PageArguments {
  selectedSurveyKey?: AvailableSurveyModel;
  selectedHelpVideoKey?: AvailableHelpVideo;
}

export const page = ({ selectedSurveyKey, selectedHelpVideoKey }: PageArguments): Page => ({
  Screen: AssignedPatientsScreen,
  controller: new AssignedPatientsController(selectedHelpVideoKey ?? null, selectedSurveyKey ?? null),
});

const results = {
  survey: {
    success: 'assignSurveyScreen.successUnassigning',
    error: 'patientSurveysTab.errorDeleting',
  },
  helpVideo: {
    success: 'assignHelpVideoScreen.successUnassigningVideo',
    error: 'assignHelpVideoScreen.errorUnassigningVideos',
  },
} as const;

/** Who has a survey or a help video; a tap takes it back from a patient. */
function AssignedPatientsScreen() {
  const controller = useRouteController(AssignedPatientsController);
  const texts = useLocalizations();
  const { viewState } = controller;
  return (
    <main className="flex h-full flex-col bg-main-blue/15">
      <CustomAppBarWidget
        title={texts.text('surveyScreen.shared')}
        leading={<BackButtonAppBarWidget backgroundColor="bg-white" />}
        backgroundColor=""
      />
      {viewState === ViewState.busy && <LoadingIndicator />}
      {viewState === ViewState.error && (
        <LoadingFailure onRetry={() => void controller.getData().catch(Utils.logFailure)} />
      )}
      {viewState === ViewState.idle && <Patients controller={controller} />}
    </main>
  );
}

function Patients({ controller }: { controller: AssignedPatientsController }) {
  const texts = useLocalizations();
  const tell = useOutcomeMessage();

  async function takeBack(patient: AssignedPatientModel) {
    const isTakenBack = await controller.unAssign(patient);
    const outcome = isTakenBack ? MessageType.success : MessageType.error;
    const keys = results[controller.isSurvey ? 'survey' : 'helpVideo'];
    const message = texts.text(keys[isTakenBack ? 'success' : 'error']);
    await tell(message, outcome, patient.name);
  }

  const rows = controller.filteredPatients.map((patient) => (
    <ItemPatientWidget
      key={patient.idSession ?? patient.idEntity}
      name={patient.name ?? ''}
      subtitle={patient.institutionName ?? ''}
      subtitleSize={16}
      imageUrl={patient.imgUrl}
      itemType={ItemType.remove}
      actionLabel={texts.text('assignSurveyScreen.takeBack')}
      onTap={() => void takeBack(patient).catch(Utils.logFailure)}
    />
  ));

  return (
    <>
      <div className="shrink-0 px-20 pt-8 pb-16">
        <CustomSearchBar
          hint={texts.text('chooseDiseaseScreen.search')}
          visible
          initialText={controller.searchTerm}
          onChanged={(term) => controller.setSearchTerm(term)}
        />
      </div>
      <FoundList
        items={rows}
        emptyText={texts.text(
          controller.searchTerm ? 'patientsTab.noPatientsFound' : 'surveyScreen.notShared',
        )}
      />
    </>
  );
}
