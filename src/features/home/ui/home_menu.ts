import type { ComponentType } from 'react';
import { Customizations } from '@/core/customizations/customizations';
import { getIt } from '@/core/injection/get_it';
import type { TextKey } from '@/core/localization/text_key';
import type { Destination } from '@/core/navigation/destination';
import { sessionManager } from '@/core/session/session_manager';
import type { QuickAction } from '@/core/ui/quick_actions_panel';
import type { TabLook } from '@/core/ui/tab_strip';
import { ActivitiesController } from '@/features/activities/domain/activities.controller';
import { activityInProgress } from '@/features/activities/domain/activity_in_progress';
import { ActivitiesTabScreen } from '@/features/activities/ui/activities_tab.screen';
import { HealthTab } from '@/features/measurements/ui/health_tab';
import { NotificationTab } from '@/features/notifications/ui/notification_tab';
import { PatientTab } from '@/features/patients/ui/patient_tab';
import { RewardsTabScreen } from '@/features/rewards/ui/rewards_tab';
import { TasksTab } from '@/features/tasks/ui/tasks_tab';
import type { ImageAsset } from '@/resources/image_assets';
import * as Utils from '@/utils/utils';
import type { HomeTab } from '../domain/home_tabs';
import { SummaryTab } from './summary_tab';

/** What a tab shows. One that is missing here is left out. */
export const tabLooks: Partial<Record<HomeTab, TabLook & { Body: ComponentType }>> = {
  summary: {
    title: 'homeScreen.summaryTitle',
    icon: 'assets/images/home.svg',
    selectedIcon: 'assets/images/home-filled.svg',
    Body: SummaryTab,
  },
  health: {
    title: 'homeScreen.healthTitle',
    icon: 'assets/images/health.svg',
    selectedIcon: 'assets/images/health-filled.svg',
    Body: HealthTab,
  },
  patients: {
    title: 'homeScreen.patientTitle',
    icon: 'assets/images/patients.svg',
    selectedIcon: 'assets/images/patients-filled.svg',
    Body: PatientTab,
  },
  tasks: {
    title: 'homeScreen.tasksTitle',
    icon: 'assets/images/tasks.svg',
    selectedIcon: 'assets/images/tasks-filled.svg',
    Body: TasksTab,
  },
  notifications: {
    title: 'homeScreen.notificationsTitle',
    icon: 'assets/images/notifications.svg',
    selectedIcon: 'assets/images/notifications-filled.svg',
    Body: NotificationTab,
  },
  activities: {
    title: 'homeScreen.activitiesTitle',
    icon: 'assets/images/lifestyle.svg',
    selectedIcon: 'assets/images/lifestyle-filled.svg',
    Body: ActivitiesTabScreen,
  },
  rewards: {
    title: 'homeScreen.rewardsTitle',
    icon: 'assets/images/trophy.svg',
    selectedIcon: 'assets/images/trophy-filled.svg',
    Body: RewardsTabScreen,
  },
};

interface MenuEntry {
  label: TextKey;
  icon: ImageAsset;
  to: Destination;
  isShown?: boolean;
}

/** The screens outside the tabs, for the signed-in person. */
export function menuEntries(): readonly MenuEntry[] {
  const { isPatient } = sessionManager;
  const isPatientOrCarer = isPatient || sessionManager.hasProfile(['FCT']);
  const { surveyPreferenceSync, helpVideosPreferenceSync } = sessionManager.featurePreferences;
  const { username } = sessionManager.credentials;
  return [
    {
      label: 'homeDrawer.contacts',
      icon: 'assets/images/contacts.svg',
      to: { route: '/contact_screen' },
      isShown: Customizations.showContacts,
    },
    {
      label: 'homeDrawer.surveys',
      icon: 'assets/images/questionnaire.svg',
      to: { route: isPatient ? '/survey_screen' : '/caretaker_surveys_screen' },
      isShown: surveyPreferenceSync && isPatientOrCarer,
    },
    {
      label: 'homeDrawer.helpMaterials',
      icon: 'assets/images/help-content.svg',
      to: { route: isPatient ? '/help_material_screen' : '/caretaker_help_material_screen' },
      isShown: helpVideosPreferenceSync && isPatientOrCarer,
    },
    {
      label: 'homeDrawer.notes',
      icon: 'assets/images/downloads.svg',
      to: { route: '/files_screen', args: { usernameKey: username } },
      isShown: isPatient,
    },
    {
      label: 'homeDrawer.clinicalData',
      icon: 'assets/images/clinical-data.svg',
      to: { route: '/clinical_data_screen' },
      isShown: isPatient,
    },
    {
      label: 'homeDrawer.devices',
      icon: 'assets/images/devices.svg',
      to: { route: '/user_devices_screen' },
    },
    {
      label: 'homeDrawer.history',
      icon: 'assets/images/historic.svg',
      to: { route: '/full_history_screen', args: { dataTypeGroupKey: null } },
      isShown: isPatient,
    },
    { label: 'homeDrawer.config', icon: 'assets/images/settings.svg', to: { route: '/settings_screen' } },
  ];
}

/** What the signed-in person can add. */
export function quickActions(appointment: Pick<QuickAction, 'action' | 'isRunning'>): readonly QuickAction[] {
  const { isPatient } = sessionManager;
  const { nutritionPreferenceSync } = sessionManager.featurePreferences;
  const { googleFitSync } = sessionManager.healthPreferences;
  return [
    {
      label: 'endDrawer.addMeasurement',
      icon: 'assets/images/add-measurement.svg',
      action: { route: '/measurement_screen' },
      isShown: isPatient,
    },
    {
      label: 'endDrawer.addReminder',
      icon: 'assets/images/add-reminder.svg',
      action: { route: '/add_reminder_screen' },
      needsNetwork: true,
    },
    {
      label: 'endDrawer.appointmentRequest',
      icon: 'assets/images/call.svg',
      ...appointment,
      needsNetwork: true,
      isShown: Customizations.allowPatientRequestAppointment,
    },
    {
      label: 'endDrawer.addFood',
      icon: 'assets/images/add-food.svg',
      action: { route: '/add_nutrition_screen' },
      isShown: isPatient && nutritionPreferenceSync,
    },
    {
      label: 'endDrawer.addActivities',
      icon: 'assets/images/steps.svg',
      action: { route: '/add_activities_screen' },
      onAnswer: (isSent) => {
        if (isSent) getIt(ActivitiesController).getActivities().catch(Utils.logFailure);
      },
      // A walk can end where there is no network.
      needsNetwork: !activityInProgress(),
      isShown: isPatient && googleFitSync,
    },
    {
      label: 'endDrawer.addTask',
      icon: 'assets/images/add-task.svg',
      action: { route: '/add_task_screen' },
      needsNetwork: true,
      isShown: sessionManager.hasProfile(['FCT']),
    },
  ];
}
