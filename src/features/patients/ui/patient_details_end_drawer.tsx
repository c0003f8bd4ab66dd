import { Customizations } from '@/core/customizations/customizations';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { sessionManager } from '@/core/session/session_manager';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { type QuickAction, QuickActionsPanel, TurningPlus } from '@/core/ui/quick_actions_panel';
import type { PatientModel } from '@/models/patient.model';

/** The panel over the patient's picture: what the signed-in carer can add for them. */
export function PatientDetailsEndDrawer({ patient }: { patient: PatientModel | null }) {
  return <QuickActionsPanel actions={actions()} header={<Header patient={patient} />} />;
}

function Header({ patient }: { patient: PatientModel | null }) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <>
      <h2 className="min-w-0 grow text-center text-18">{patient?.name}</h2>
      <button type="button" aria-label={texts.text('core.close')} onClick={() => route.close()}>
        <AddingPicture path={patient?.imgUrl ?? null} isOpen={!route.isClosing} />
      </button>
    </>
  );
}

/** The patient's picture with a plus sign, which stands as a cross while the panel is open. */
export const AddingPicture = ({ path, isOpen }: { path: string | null; isOpen: boolean }) => (
  <span className="relative block">
    <CircleAuthorizedImage path={path} size={48} />
    <span className="absolute -right-2 -bottom-2 grid size-20 place-items-center rounded-20 bg-readable-blue text-white ring-1 ring-white">
      <TurningPlus isOpen={isOpen} className="size-16" />
    </span>
  </span>
);

function actions(): readonly QuickAction[] {
  const isProfessional = sessionManager.hasProfile(['FCT']);
  const { surveyPreferenceSync, helpVideosPreferenceSync } = sessionManager.featurePreferences;
  return [
    {
      label: 'endDrawer.addDisease',
      icon: 'assets/images/add-disease.svg',
      action: { route: '/add_disease_screen' },
      isShown: isProfessional,
    },
    {
      label: 'endDrawer.addAllergy',
      icon: 'assets/images/add-allergy.svg',
      action: { route: '/add_allergy_screen' },
      isShown: isProfessional,
    },
    {
      label: 'endDrawer.addNote',
      icon: 'assets/images/add-clinical-note.svg',
      action: { route: '/add_note_screen', args: { attachmentsKey: [] } },
      isShown: Customizations.showPatientNotes && sessionManager.hasProfile(['FCT', 'ICT']),
    },
    {
      label: 'endDrawer.addMeasurement',
      icon: 'assets/images/add-measurement.svg',
      action: { route: '/measurement_screen' },
    },
    {
      label: 'endDrawer.addTask',
      icon: 'assets/images/add-task.svg',
      action: { route: '/add_task_screen' },
      needsNetwork: true,
      isShown: isProfessional,
    },
    {
      label: 'endDrawer.addQuizz',
      icon: 'assets/images/add-questionnaire.svg',
      action: { route: '/assign_survey_screen' },
      needsNetwork: true,
      isShown: isProfessional && surveyPreferenceSync,
    },
    {
      label: 'endDrawer.addHelpMaterial',
      icon: 'assets/images/add-help-content.svg',
      action: { route: '/assign_help_video_screen' },
      isShown: isProfessional && helpVideosPreferenceSync,
    },
  ];
}
