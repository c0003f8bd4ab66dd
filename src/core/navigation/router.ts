import type { ComponentType } from 'react';
import type { AllergyType } from '@/features/clinical_record/data/allergy.model';
import type { AllergySearchResultModel, Reaction } from '@/features/clinical_record/data/coded_value.model';
import type { DiseaseSearchResult } from '@/features/clinical_record/data/disease.model';
import type { AvailableHelpVideo } from '@/features/help_material/data/available_help_video.model';
import type { FoodModel } from '@/features/nutrition/data/food.model';
import type { CarbohydratesModel } from '@/features/nutrition/domain/carbohydrates.model';
import type { TabType } from '@/features/patients/domain/tab_type';
import type { ProgressiveBadge, TaskBadgeItem } from '@/features/rewards/data/badge.model';
import type { AvailableSurveyModel } from '@/features/surveys/data/available_survey.model';
import type { SurveyModel } from '@/features/surveys/data/survey.model';
import type { NextRoute } from '@/features/terms_of_use/ui/go_on';
import type { Attachment } from '@/models/attachment.model';
import type { ContactModel } from '@/models/contact.model';
import type { EcgWaveModel } from '@/models/ecg_wave.model';
import type { MeasurementModel } from '@/models/measurement.model';
import type { ReminderModel } from '@/models/reminder.model';
import type { TaskModel } from '@/models/task.model';
import type { BaseController } from '../domain/base_controller';
import type { Page } from './route_entry';

interface Route<Args, Result> {
  load(): Promise<unknown>;
  build(args: Args): Promise<Page>;
  /** Only a type: what the one who opens the screen gets back. */
  result?: Result;
}

/** Names the modules that a screen needs, so that they are loaded at its first use, and how it is built. */
const route = <Module, Args = undefined, Result = undefined>(
  load: () => Promise<Module>,
  build: (module: Module, args: Args) => Page,
): Route<Args, Result> => ({ load, build: async (args) => build(await load(), args) });

/** For a screen that answers the one who opened it: `answering<boolean>()(route(…))`. */
const answering =
  <Result>() =>
  <Args>({ load, build }: Route<Args, unknown>): Route<Args, Result> => ({ load, build });

const page = (Screen: ComponentType, controller?: BaseController, whileOpen?: () => () => void): Page => ({
  Screen,
  controller,
  whileOpen,
});

/** Every screen that can be opened by name, with its arguments and the controller that lives with it. */
export const routes = {
  '/splash_screen': route(
    () => import('@/features/login/ui/splash.screen'),
    ({ SplashScreen, startScreenTransition }) => page(SplashScreen, undefined, startScreenTransition),
  ),
  '/login_screen': route(
    () => import('@/features/login/ui/login.screen'),
    ({ LoginScreen }) => page(LoginScreen),
  ),
  '/login_screen_gate': route(
    () =>
      Promise.all([
        import('@/features/login/ui/login_gate.screen'),
        import('@/features/login/domain/start_gate.controller'),
      ]),
    ([{ LoginScreenGate, openGate }, { StartGateController }]) => {
      const gate = new StartGateController();
      return page(LoginScreenGate, gate, () => openGate(gate));
    },
  ),
  '/user_profile_loading_screen': route(
    () =>
      Promise.all([
        import('@/features/login/ui/user_profile_loading.screen'),
        import('@/features/login/domain/user_profile_loading.controller'),
      ]),
    ([{ UserProfileLoadingScreen, openSession }, { UserProfileLoadingController }]) => {
      const controller = new UserProfileLoadingController();
      return page(UserProfileLoadingScreen, controller, () => openSession(controller));
    },
  ),
  '/terms_of_use_gate': route(
    () => import('@/features/terms_of_use/ui/terms_of_use_gate.screen'),
    ({ TermsOfUseGate, openTermsGate }) => page(TermsOfUseGate, undefined, openTermsGate),
  ),
  '/terms_of_use_screen': route(
    () => import('@/features/terms_of_use/ui/terms_of_use.screen'),
    ({ termsOfUseScreen, loadMissingTerms }, args: { nextRouteKey: NextRoute }) =>
      page(termsOfUseScreen(args.nextRouteKey), undefined, loadMissingTerms),
  ),
  '/change_password_screen': route(
    () =>
      Promise.all([
        import('@/features/password/ui/change_password.screen'),
        import('@/features/password/domain/change_password.controller'),
      ]),
    (
      [{ ChangePasswordScreen, loadRules }, { ChangePasswordController }],
      args: { currentPasswordKey: string; firstTimeLoginKey: boolean },
    ) => {
      const controller = new ChangePasswordController(args.currentPasswordKey, args.firstTimeLoginKey);
      return page(ChangePasswordScreen, controller, () => loadRules(controller));
    },
  ),
  '/login_method_screen': route(
    () => import('@/features/fast_login/ui/login_method.screen'),
    ({ LoginMethodScreen }) => page(LoginMethodScreen),
  ),
  '/utilization_options_screen': route(
    () =>
      Promise.all([
        import('@/features/usage_options/ui/utilization_options.screen'),
        import('@/features/usage_options/domain/utilization_options.controller'),
      ]),
    ([{ UtilizationOptionsScreen }, { UtilizationOptionsController }]) =>
      page(UtilizationOptionsScreen, new UtilizationOptionsController()),
  ),
  '/home_screen': route(
    () =>
      Promise.all([
        import('@/features/home/ui/home.screen'),
        import('@/features/home/domain/home_screen.controller'),
      ]),
    ([{ HomeScreen, openHome }, { HomeScreenController }]) => {
      const controller = new HomeScreenController();
      return page(HomeScreen, controller, () => openHome(controller));
    },
  ),
  '/patient_details_screen': route(
    () =>
      Promise.all([
        import('@/features/patients/ui/patient_details.screen'),
        import('@/features/patients/domain/patient_details.controller'),
      ]),
    (
      [{ PatientDetailsScreen, openTab }, { PatientDetailsScreenController }],
      args: { initialTabKey: TabType },
    ) => page(PatientDetailsScreen, new PatientDetailsScreenController(args.initialTabKey, openTab)),
  ),
  '/user_profile_screen': route(
    () =>
      Promise.all([
        import('@/features/account/ui/user_profile.screen'),
        import('@/features/account/domain/user_profile.controller'),
      ]),
    ([{ UserProfileScreen, openUserProfile }, { UserProfileScreenController }]) => {
      const controller = new UserProfileScreenController();
      return page(UserProfileScreen, controller, () => openUserProfile(controller));
    },
  ),
  '/user_edit_profile_screen': route(
    () =>
      Promise.all([
        import('@/features/account/ui/edit_user_profile.screen'),
        import('@/features/account/domain/edit_user_profile.controller'),
      ]),
    ([{ EditUserProfileScreen, loadProfileRules }, { EditUserProfileScreenController }]) => {
      const controller = new EditUserProfileScreenController();
      return page(EditUserProfileScreen, controller, () => loadProfileRules(controller));
    },
  ),
  '/measurement_screen': route(
    () => import('@/features/measurements/ui/measurement.screen'),
    ({ MeasurementScreen, startMeasuring }) => page(MeasurementScreen, undefined, startMeasuring),
  ),
  '/measurement_history_screen': route(
    () =>
      Promise.all([
        import('@/features/measurements/ui/details/measurement_details.screen'),
        import('@/features/measurements/domain/history/measurement_details.controller'),
      ]),
    (
      [{ MeasurementDetailsScreen }, { MeasurementDetailsController }],
      args: { lastMeasurementKey: MeasurementModel },
    ) => page(MeasurementDetailsScreen, new MeasurementDetailsController(args.lastMeasurementKey)),
  ),
  '/gima_pdf_screen': route(
    () =>
      Promise.all([
        import('@/features/measurements/ui/ecg/gima_pdf.screen'),
        import('@/features/measurements/domain/ecg/gima_pdf.controller'),
      ]),
    (
      [{ GimaPdfScreen }, { GimaPdfController }],
      args: { ecgWavesKey: readonly EcgWaveModel[]; patientIdKey: number },
    ) => page(GimaPdfScreen, new GimaPdfController(args.ecgWavesKey, args.patientIdKey)),
  ),
  '/full_history_screen': route(
    () =>
      Promise.all([
        import('@/features/measurements/ui/history/full_history.screen'),
        import('@/features/measurements/domain/history/full_history.controller'),
      ]),
    (
      [{ FullHistoryScreen }, { FullHistoryScreenController }],
      args: { dataTypeGroupKey?: string | null } | undefined,
    ) => page(FullHistoryScreen, new FullHistoryScreenController(args?.dataTypeGroupKey ?? null)),
  ),
  '/survey_screen': route(
    () => import('@/features/surveys/ui/survey.screen'),
    ({ SurveyScreen, turnBackAtTheEnd }) => page(SurveyScreen, undefined, turnBackAtTheEnd),
  ),
  '/answer_survey_screen': answering<boolean>()(
    route(
      () =>
        Promise.all([
          import('@/features/surveys/ui/answer_survey.screen'),
          import('@/features/surveys/domain/answer_survey.controller'),
        ]),
      ([{ AnswerSurveyScreen }, { AnswerSurveyController }], args: { surveyToAnswer: SurveyModel }) =>
        page(AnswerSurveyScreen, new AnswerSurveyController(args.surveyToAnswer)),
    ),
  ),
  '/clinical_data_screen': route(
    () =>
      Promise.all([
        import('@/features/clinical_record/ui/clinical_data.screen'),
        import('@/features/clinical_record/domain/clinical_data.controller'),
      ]),
    ([{ ClinicalDataScreen }, { ClinicalDataController }]) =>
      page(ClinicalDataScreen, new ClinicalDataController()),
  ),
  '/medication_history_screen': route(
    () =>
      Promise.all([
        import('@/features/clinical_record/ui/medication_history.screen'),
        import('@/features/clinical_record/domain/medication_history.controller'),
      ]),
    ([{ MedicationHistoryScreen }, { MedicationHistoryController }]) =>
      page(MedicationHistoryScreen, new MedicationHistoryController()),
  ),
  '/note_history_screen': route(
    () =>
      Promise.all([
        import('@/features/notes/ui/history_note.screen'),
        import('@/features/notes/domain/history_note.controller'),
      ]),
    ([{ HistoryNoteScreen }, { HistoryNoteController }]) =>
      page(HistoryNoteScreen, new HistoryNoteController()),
  ),
  '/files_screen': route(
    () =>
      Promise.all([
        import('@/features/notes/ui/files.screen'),
        import('@/features/notes/domain/files_screen.controller'),
      ]),
    ([{ FilesScreen }, { FilesScreenController }], args: { usernameKey: string | null }) =>
      page(FilesScreen, new FilesScreenController(args.usernameKey ?? '')),
  ),
  '/add_allergy_screen': route(
    () =>
      Promise.all([
        import('@/features/clinical_record/ui/add_allergy.screen'),
        import('@/features/clinical_record/domain/add_allergy.controller'),
      ]),
    ([{ AddAllergyScreen }, { AddAllergyController }]) => page(AddAllergyScreen, new AddAllergyController()),
  ),
  '/choose_alllergy_screen': answering<AllergySearchResultModel>()(
    route(
      () =>
        Promise.all([
          import('@/features/clinical_record/ui/choose_allergy.screen'),
          import('@/features/clinical_record/domain/choose_allergy.controller'),
        ]),
      ([{ ChooseAllergyScreen }, { ChooseAllergyController }], args: { allergyTypeKey: AllergyType }) =>
        page(ChooseAllergyScreen, new ChooseAllergyController(args.allergyTypeKey)),
    ),
  ),
  '/choose_reaction_screen': route(
    () =>
      Promise.all([
        import('@/features/clinical_record/ui/choose_reaction.screen'),
        import('@/features/clinical_record/domain/choose_reaction.controller'),
      ]),
    (
      [{ ChooseReactionScreen }, { ChooseReactionController }],
      args: { reactionValuesKey: readonly Reaction[]; onReactionSelectedKey: (reaction: Reaction) => void },
    ) =>
      page(
        ChooseReactionScreen,
        new ChooseReactionController(args.reactionValuesKey, args.onReactionSelectedKey),
      ),
  ),
  '/add_disease_screen': route(
    () =>
      Promise.all([
        import('@/features/clinical_record/ui/clinical_add_disease.screen'),
        import('@/features/clinical_record/domain/clinical_add_disease.controller'),
      ]),
    ([{ ClinicalAddDiseaseScreen }, { ClinicalAddDiseaseController }]) =>
      page(ClinicalAddDiseaseScreen, new ClinicalAddDiseaseController()),
  ),
  '/choose_disease_screen': route(
    () =>
      Promise.all([
        import('@/features/clinical_record/ui/clinical_choose_disease.screen'),
        import('@/features/clinical_record/domain/clinical_choose_disease.controller'),
      ]),
    (
      [{ ClinicalChooseDiseaseScreen }, { ClinicalChooseDiseaseController }],
      args: { onDiseaseSelectedKey: (levels: readonly DiseaseSearchResult[]) => void },
    ) => page(ClinicalChooseDiseaseScreen, new ClinicalChooseDiseaseController(args.onDiseaseSelectedKey)),
  ),
  '/add_note_screen': route(
    () =>
      Promise.all([
        import('@/features/notes/ui/add_note.screen'),
        import('@/features/notes/domain/add_note.controller'),
      ]),
    ([{ AddNoteScreen }, { AddNoteController }], args: { attachmentsKey: readonly File[] }) =>
      page(AddNoteScreen, new AddNoteController(args.attachmentsKey)),
  ),
  '/file_visualization_screen': route(
    () =>
      Promise.all([
        import('@/features/notes/ui/file_visualization.screen'),
        import('@/features/notes/domain/file_visualization.controller'),
      ]),
    ([{ FileVisualizationScreen }, { FileVisualizationController }], args: { attachmentKey: Attachment }) =>
      page(FileVisualizationScreen, new FileVisualizationController(args.attachmentKey)),
  ),
  '/add_nutrition_screen': route(
    () => import('@/features/nutrition/ui/add_nutrition.screen'),
    ({ AddNutritionScreen }) => page(AddNutritionScreen),
  ),
  '/add_carbohydrates': route(
    () =>
      Promise.all([
        import('@/features/nutrition/ui/add_carbohydrates.screen'),
        import('@/features/nutrition/domain/add_carbohydrates.controller'),
      ]),
    (
      [{ AddCarbohydratesScreen }, { AddCarbohydratesController }],
      args: { carbohydrates?: CarbohydratesModel } | undefined,
    ) => page(AddCarbohydratesScreen, new AddCarbohydratesController(args?.carbohydrates)),
  ),
  '/add_foods_screen': answering<readonly FoodModel[]>()(
    route(
      () =>
        Promise.all([
          import('@/features/nutrition/ui/add_foods.screen'),
          import('@/features/nutrition/domain/add_foods.controller'),
        ]),
      (
        [{ AddFoodsScreen, loadFavorites }, { AddFoodsController }],
        args: { isFromRecipe?: boolean } | undefined,
      ) => {
        const controller = new AddFoodsController(args?.isFromRecipe ?? false);
        return page(AddFoodsScreen, controller, () => loadFavorites(controller));
      },
    ),
  ),
  '/task_details_screen': route(
    () => import('@/features/tasks/ui/task_details.screen'),
    ({ TaskDetailsScreen }) => page(TaskDetailsScreen),
  ),
  '/add_task_screen': route(
    () =>
      Promise.all([
        import('@/features/tasks/ui/planning/add_task.screen'),
        import('@/features/tasks/domain/planning/add_task.controller'),
      ]),
    ([{ AddTaskScreen }, { AddTaskController }]) => page(AddTaskScreen, new AddTaskController()),
  ),
  '/edit_task_screen': route(
    () =>
      Promise.all([
        import('@/features/tasks/ui/planning/edit_task.screen'),
        import('@/features/tasks/domain/planning/edit_task.controller'),
      ]),
    (
      [{ EditTaskScreen }, { EditTaskController }],
      args: { taskToEditKey: TaskModel; editAllOccurrencesKey?: boolean },
    ) => page(EditTaskScreen, new EditTaskController(args.taskToEditKey, args.editAllOccurrencesKey)),
  ),
  '/add_reminder_screen': route(
    () => import('@/features/reminders/ui/add_reminder.screen'),
    ({ AddReminderScreen }) => page(AddReminderScreen),
  ),
  '/edit_reminder_screen': route(
    () =>
      Promise.all([
        import('@/features/reminders/ui/edit_reminder.screen'),
        import('@/features/reminders/domain/edit_reminder.controller'),
      ]),
    ([{ EditReminderScreen }, { EditReminderController }], args: { reminderToEditKey: ReminderModel }) =>
      page(EditReminderScreen, new EditReminderController(args.reminderToEditKey)),
  ),
  '/reminder_details_screen': route(
    () =>
      Promise.all([
        import('@/features/reminders/ui/reminder_details.screen'),
        import('@/features/reminders/domain/reminder_details.controller'),
      ]),
    (
      [{ ReminderDetailsScreen }, { ReminderDetailsController }],
      args: { reminderDetailsKey: ReminderModel },
    ) => page(ReminderDetailsScreen, new ReminderDetailsController(args.reminderDetailsKey)),
  ),
  '/caretaker_surveys_screen': route(
    () =>
      Promise.all([
        import('@/features/surveys/ui/surveys.screen'),
        import('@/features/surveys/domain/caretaker_surveys.controller'),
      ]),
    ([{ SurveysScreen }, { CaretakerSurveysController }]) =>
      page(SurveysScreen, new CaretakerSurveysController()),
  ),
  '/survey_details_screen': route(
    () =>
      Promise.all([
        import('@/features/surveys/ui/survey_details.screen'),
        import('@/features/surveys/domain/survey_details.controller'),
      ]),
    (
      [{ SurveyDetailsScreen }, { SurveyDetailsController }],
      args: { selectedSurveyKey: AvailableSurveyModel },
    ) => page(SurveyDetailsScreen, new SurveyDetailsController(args.selectedSurveyKey)),
  ),
  '/survey_questions_screen': route(
    () => import('@/features/surveys/ui/survey_questions.screen'),
    ({ surveyQuestionsScreen }, args: { surveyDetailsKey: SurveyModel }) =>
      page(surveyQuestionsScreen(args.surveyDetailsKey)),
  ),
  '/assign_survey_screen': route(
    () =>
      Promise.all([
        import('@/features/surveys/ui/assign_survey.screen'),
        import('@/features/surveys/domain/assign_survey.controller'),
      ]),
    (
      [{ AssignSurveyScreen }, { AssignSurveyController }],
      args: { selectedSurveyKey?: AvailableSurveyModel } | undefined,
    ) =>
      page(
        AssignSurveyScreen,
        new AssignSurveyController(undefined, { initialSelectedSurvey: args?.selectedSurveyKey }),
      ),
  ),
  '/shared_patients_screen': route(
    () =>
      Promise.all([
        import('@/features/surveys/ui/assigned_patients.screen'),
        import('@/features/surveys/domain/assigned_patients.controller'),
      ]),
    (
      [{ AssignedPatientsScreen }, { AssignedPatientsController }],
      args: { selectedSurveyKey?: AvailableSurveyModel; selectedHelpVideoKey?: AvailableHelpVideo },
    ) =>
      page(
        AssignedPatientsScreen,
        new AssignedPatientsController(args.selectedHelpVideoKey ?? null, args.selectedSurveyKey ?? null),
      ),
  ),
  '/survey_answers_screen': route(
    () => import('@/features/surveys/ui/answered_survey.screen'),
    ({ answeredSurveyScreen }, args: { selectedSurveyKey: SurveyModel }) =>
      page(answeredSurveyScreen(args.selectedSurveyKey)),
  ),
  '/help_material_screen': route(
    () => import('@/features/help_material/ui/help_material.screen'),
    ({ HelpMaterialScreen, openHelpMaterial }) => page(HelpMaterialScreen, undefined, openHelpMaterial),
  ),
  '/help_video_details_screen': route(
    () => import('@/features/help_material/ui/help_video_details.screen'),
    ({ HelpVideoDetailsScreen }) => page(HelpVideoDetailsScreen),
  ),
  '/caretaker_help_material_screen': route(
    () =>
      Promise.all([
        import('@/features/help_material/ui/caretaker_help_material.screen'),
        import('@/features/help_material/domain/caretaker_help_material.controller'),
      ]),
    ([{ CaretakerHelpMaterialScreen }, { CaretakerHelpMaterialController }]) =>
      page(CaretakerHelpMaterialScreen, new CaretakerHelpMaterialController()),
  ),
  '/caretaker_help_video_details_screen': route(
    () =>
      Promise.all([
        import('@/features/help_material/ui/caretaker_help_video_details.screen'),
        import('@/features/help_material/domain/caretaker_help_video_details.controller'),
      ]),
    (
      [{ CaretakerHelpVideoDetailsScreen }, { CaretakerHelpVideoDetailsController }],
      args: { selectedHelpVideoKey: AvailableHelpVideo },
    ) =>
      page(
        CaretakerHelpVideoDetailsScreen,
        new CaretakerHelpVideoDetailsController(args.selectedHelpVideoKey),
      ),
  ),
  '/assign_help_video_screen': route(
    () =>
      Promise.all([
        import('@/features/help_material/ui/assign_help_video.screen'),
        import('@/features/help_material/domain/assign_help_video.controller'),
      ]),
    (
      [{ AssignHelpVideoScreen }, { AssignHelpVideoController }],
      args: { selectedHelpVideoKey?: AvailableHelpVideo } | undefined,
    ) =>
      page(
        AssignHelpVideoScreen,
        new AssignHelpVideoController({ initialSelectedHelpVideo: args?.selectedHelpVideoKey }),
      ),
  ),
  '/contact_screen': route(
    () => import('@/features/contacts/ui/contact.screen'),
    ({ ContactScreen }) => page(ContactScreen),
  ),
  '/chat_screen': route(
    () =>
      Promise.all([
        import('@/features/chat/ui/chat.screen'),
        import('@/features/chat/domain/chat.controller'),
      ]),
    ([{ ChatScreen }, { ChatController }], args: { contactKey: ContactModel }) =>
      page(ChatScreen, new ChatController(args.contactKey)),
  ),
  '/call_screen': route(
    () => import('@/features/calls/ui/call.screen'),
    ({ CallScreen, prepareScreen }) => page(CallScreen, undefined, prepareScreen),
  ),
  '/see_all_progress_badge_screen': route(
    () => import('@/features/rewards/ui/see_all_progress_badge.screen'),
    ({ seeAllProgressBadgeScreen }, args: { badgesKey: readonly ProgressiveBadge[] }) =>
      page(seeAllProgressBadgeScreen(args.badgesKey)),
  ),
  '/badge_levels_detail_screen': route(
    () => import('@/features/rewards/ui/badge_levels_detail.screen'),
    ({ badgeLevelsDetailScreen }, args: { badgeKey: ProgressiveBadge }) =>
      page(badgeLevelsDetailScreen(args.badgeKey)),
  ),
  '/badge_task_detail_screen': route(
    () => import('@/features/rewards/ui/badge_task_detail.screen'),
    ({ badgeTaskDetailScreen }, args: { categoryKey: TaskBadgeItem }) =>
      page(badgeTaskDetailScreen(args.categoryKey)),
  ),
  '/settings_screen': route(
    () =>
      Promise.all([
        import('@/features/settings/ui/settings.screen'),
        import('@/features/settings/domain/settings.controller'),
      ]),
    ([{ SettingsScreen }, { SettingsController }]) => page(SettingsScreen, new SettingsController()),
  ),
  '/user_devices_screen': route(
    () =>
      Promise.all([
        import('@/features/user_devices/ui/user_devices.screen'),
        import('@/features/user_devices/domain/user_devices.controller'),
      ]),
    ([{ UserDevicesScreen }, { UserDevicesController }]) =>
      page(UserDevicesScreen, new UserDevicesController()),
  ),
};

type Routes = typeof routes;
export type RouteName = keyof Routes;
export type RouteArguments<Name extends RouteName> = Parameters<Routes[Name]['build']>[0];
export type RouteResult<Name extends RouteName> =
  Routes[Name] extends Route<never, infer Result> ? Result : never;

export const Router = {
  hasRoute: (name: string) => Object.hasOwn(routes, name),

  /** Undefined for a name that the table lacks. */
  generateRoute(name: string, args: unknown): Promise<Page> | undefined {
    if (!Router.hasRoute(name)) return undefined;
    return (routes[name as RouteName].build as (args: unknown) => Promise<Page>)(args);
  },

  /** Loads a screen's parts ahead of its first use. */
  async preload(...names: RouteName[]) {
    await Promise.all(names.map((name) => routes[name].load()));
  },
};
