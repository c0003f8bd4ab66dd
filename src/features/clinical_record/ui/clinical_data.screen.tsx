import type { ReactNode } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { AppImage } from '@/core/ui/app_image';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { HistoryButton } from '@/core/ui/history_button';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { notesByDay } from '@/features/notes/domain/notes_by_day';
import { NoteDay } from '@/features/notes/ui/note_day';
import * as Utils from '@/utils/utils';
import type { DiseaseModel } from '../data/disease.model';
import { type Area, ClinicalDataController } from '../domain/clinical_data.controller';
import { AllergyCardWidget } from './allergy_card.widget';
import { ClinicalDataScreenDiseaseCard } from './disease_card';
import { MedicationCardWidget } from './medication_card.widget';

export const page = (): Page => ({
  Screen: ClinicalDataScreen,
  controller: new ClinicalDataController(),
});

/** What is known about one's own health; while a carer has opened a patient, a tab of that patient's record. */
function ClinicalDataScreen() {
  const texts = useLocalizations();
  if (sessionManager.selectedPatient) return <Content />;
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget
        title={texts.text('clinicalDataScreen.title')}
        leading={<BackButtonAppBarWidget />}
      />
      <div className="min-h-0 grow">
        <Content />
      </div>
    </main>
  );
}

function Content() {
  const texts = useLocalizations();
  const controller = useRouteController(ClinicalDataController);
  const suffix = sessionManager.selectedPatient ? 'Patient' : '';
  if (controller.viewState === ViewState.busy) return <LoadingIndicator />;
  if (controller.viewState === ViewState.error) {
    return <LoadingFailure onRetry={() => void controller.load().catch(Utils.logFailure)} />;
  }
  if (controller.isEmpty) {
    return <LoadingErrorMessage message={texts.text(`clinicalDataScreen.noData${suffix}`)} topPadding={48} />;
  }
  return (
    <div className="h-full divide-y-6 divide-main-blue/15 overflow-y-auto">
      {!controller.isInformalCaretaker && <HealthAreas controller={controller} />}
      {sessionManager.selectedPatient && <NotesArea controller={controller} />}
    </div>
  );
}

function HealthAreas({ controller }: { controller: ClinicalDataController }) {
  const { chronicDiseases, diseases, allergies, medications } = controller;
  return (
    <>
      <ExpandingArea name="chronicDiseases" emptyText="noChronicDiseases" controller={controller}>
        {chronicDiseases.map(diseaseCard)}
      </ExpandingArea>
      <ExpandingArea name="diseases" emptyText="noDiseases" controller={controller}>
        {diseases.map(diseaseCard)}
      </ExpandingArea>
      <ExpandingArea name="allergies" emptyText="noAllergies" controller={controller} isSideBySide>
        {allergies.map((allergy, index) => (
          <AllergyCardWidget key={allergy.id ?? -index} allergy={allergy} />
        ))}
      </ExpandingArea>
      <ExpandingArea
        name="medications"
        emptyText="noMedications"
        controller={controller}
        history="/medication_history_screen"
      >
        {medications.map((medication, index) => (
          <MedicationCardWidget key={medication.medicationId ?? -index} medication={medication} />
        ))}
      </ExpandingArea>
    </>
  );
}

const diseaseCard = (disease: DiseaseModel, index: number) => (
  <ClinicalDataScreenDiseaseCard key={disease.id ?? -index} disease={disease} />
);

const NotesArea = ({ controller }: { controller: ClinicalDataController }) => (
  <ExpandingArea name="notes" emptyText="noNotes" controller={controller} history="/note_history_screen">
    {notesByDay(controller.notes).map(({ day, notes }) => (
      <NoteDay key={day?.getTime() ?? 0} day={day} notes={notes} />
    ))}
  </ExpandingArea>
);

interface ExpandingAreaProps {
  name: Area;
  /** Ends the key of what is said when there is nothing. */
  emptyText: 'noChronicDiseases' | 'noDiseases' | 'noAllergies' | 'noMedications' | 'noNotes';
  controller: ClinicalDataController;
  isSideBySide?: boolean;
  /** The screen with all that there has been. */
  history?: '/medication_history_screen' | '/note_history_screen';
  children: readonly ReactNode[];
}

/** A part of the record, which can be folded away. */
function ExpandingArea(props: ExpandingAreaProps) {
  const { name, emptyText, controller, isSideBySide, history, children } = props;
  const texts = useLocalizations();
  const isExpanded = controller.isExpanded(name);
  const suffix = sessionManager.selectedPatient ? 'Patient' : '';
  return (
    <section className="px-20 py-8">
      <h2>
        <button
          type="button"
          className="flex min-h-48 w-full items-center justify-between gap-8 text-left font-semibold text-16"
          aria-expanded={isExpanded}
          onClick={() => controller.setExpanded(name, !isExpanded)}
        >
          {texts.text(`clinicalDataScreen.${name}`)}
          <AppImage
            asset="assets/images/down-arrow.svg"
            className={`size-24 text-main-blue transition-transform ${isExpanded ? 'rotate-180' : ''}`}
          />
        </button>
      </h2>
      {isExpanded && (
        <div className="pb-12">
          {children.length === 0 ? (
            <p className="py-8 text-center">{texts.text(`clinicalDataScreen.${emptyText}${suffix}`)}</p>
          ) : (
            <div className={isSideBySide ? 'flex flex-wrap gap-12 pt-4' : ''}>{children}</div>
          )}
          {history && (
            <div className="flex justify-center pt-12">
              <HistoryButton onTap={() => void rootNavigator.pushNamed(history).catch(Utils.logFailure)} />
            </div>
          )}
        </div>
      )}
    </section>
  );
}
