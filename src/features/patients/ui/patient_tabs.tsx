import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { type Destination, pageOf } from '@/core/navigation/destination';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import type { TabLook } from '@/core/ui/tab_strip';
import { UserProfileScreenController } from '@/features/account/domain/user_profile.controller';
import { UserProfileView } from '@/features/account/ui/user_profile_view';
import { ContactController } from '@/features/contacts/domain/contact.controller';
import { HealthTab } from '@/features/measurements/ui/health_tab';
import { TasksTab } from '@/features/tasks/ui/tasks_tab';
import * as Utils from '@/utils/utils';
import type { TabType } from '../domain/tab_type';
import { PatientSummaryTab } from './patient_summary_tab';
import { PatientSurveysTab } from './patient_surveys_tab';

interface TabItem extends TabLook {
  /** A screen of the route table, which shows only its content while a patient is open, or a page of its own. */
  shows: Destination | (() => Page | Promise<Page>);
}

const PatientProfile = () => <UserProfileView controller={useRouteController(UserProfileScreenController)} />;

function patientProfile(): Page {
  const controller = new UserProfileScreenController();
  controller.load().catch(Utils.logFailure);
  return { Screen: PatientProfile, controller };
}

function NoContact() {
  const texts = useLocalizations();
  return <LoadingErrorMessage message={texts.text('patientDetailsScreen.noContact')} topPadding={48} />;
}

async function patientChat(): Promise<Page> {
  const controller = getIt(ContactController);
  if (controller.contacts.length === 0) await controller.getOnlineContacts();
  const { idEntity = null, username } = sessionManager.selectedPatient ?? {};
  const contact = controller.getContact(idEntity, username);
  // The tab offers another try.
  if (!contact && controller.viewState === ViewState.error) throw new Error('The contacts are not known');
  if (!contact) return { Screen: NoContact };
  return pageOf({ route: '/chat_screen', args: { contactKey: contact, isPatientTab: true } });
}

/** What each part of a patient's record shows. */
export const tabItems: Readonly<Record<TabType, TabItem>> = {
  home: {
    title: 'patientDetailsScreen.summary',
    icon: 'assets/images/home.svg',
    selectedIcon: 'assets/images/home-filled.svg',
    shows: () => ({ Screen: PatientSummaryTab }),
  },
  clinicalData: {
    title: 'patientDetailsScreen.clinicalData',
    icon: 'assets/images/clinical-data.svg',
    selectedIcon: 'assets/images/clinical-data-filled.svg',
    shows: { route: '/clinical_data_screen' },
  },
  health: {
    title: 'patientDetailsScreen.health',
    icon: 'assets/images/health.svg',
    selectedIcon: 'assets/images/health-filled.svg',
    shows: () => ({ Screen: HealthTab }),
  },
  tasks: {
    title: 'patientDetailsScreen.tasks',
    icon: 'assets/images/tasks.svg',
    selectedIcon: 'assets/images/tasks-filled.svg',
    shows: () => ({ Screen: TasksTab }),
  },
  surveys: {
    title: 'patientDetailsScreen.surveys',
    icon: 'assets/images/questionnaire.svg',
    selectedIcon: 'assets/images/questionnaire-filled.svg',
    shows: () => ({ Screen: PatientSurveysTab }),
  },
  helpContent: {
    title: 'patientDetailsScreen.helpContent',
    icon: 'assets/images/help-content.svg',
    selectedIcon: 'assets/images/help-content-filled.svg',
    shows: { route: '/help_material_screen' },
  },
  devices: {
    title: 'patientDetailsScreen.devices',
    icon: 'assets/images/devices.svg',
    selectedIcon: 'assets/images/devices-filled.svg',
    shows: { route: '/user_devices_screen' },
  },
  chat: {
    title: 'chatScreen.title',
    icon: 'assets/images/chat.svg',
    selectedIcon: 'assets/images/chat.svg',
    shows: patientChat,
  },
  patientLocation: {
    title: 'patientDetailsScreen.patientLocation',
    icon: 'assets/images/location.svg',
    selectedIcon: 'assets/images/location-filled.svg',
    shows: { route: '/patient_geolocation_screen' },
  },
  userData: {
    title: 'patientDetailsScreen.patientData',
    icon: 'assets/images/user-data.svg',
    selectedIcon: 'assets/images/user-data-filled.svg',
    shows: patientProfile,
  },
};

export async function openTab(tab: TabType): Promise<Page> {
  const { shows } = tabItems[tab];
  return typeof shows === 'function' ? shows() : pageOf(shows);
}
