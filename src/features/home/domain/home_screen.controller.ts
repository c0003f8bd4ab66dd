import { BaseController } from '@/core/domain/base_controller';
import { getIfMade, getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementController } from '@/features/measurements/domain/measurement.controller';
import { NotificationController } from '@/features/notifications/domain/notification.controller';
import { PatientController } from '@/features/patients/domain/patient.controller';
import { SurveyController } from '@/features/surveys/domain/survey.controller';
import { TasksRepository } from '@/features/tasks/data/tasks.repository';
import { TaskController } from '@/features/tasks/domain/task.controller';
import * as Utils from '@/utils/utils';
import { type HomeTab, homeTabs } from './home_tabs';

/** Whose home it is, which tabs it has and which one is on show. */
export class HomeScreenController extends BaseController {
  selectedTab!: HomeTab;
  isGamificationEnabled = sessionManager.featurePreferences.gamificationPreferenceSync;
  isGoogleFitEnabled = sessionManager.healthPreferences.googleFitSync;

  constructor() {
    super();
    this.endWithThis(sessionManager.userUpdatedStream.listen(() => this.notifyListeners()));
    this.endWithThis(sessionManager.profileSwitched.listen(() => this.showFirstTab()));
    this.endWithThis(
      sessionManager.gamificationOptionStream.listen((isOn) => {
        this.isGamificationEnabled = isOn;
        this.showFirstTab();
      }),
    );
    this.endWithThis(
      sessionManager.googleFitOptionStream.listen((isOn) => {
        this.isGoogleFitEnabled = isOn;
        this.showFirstTab();
      }),
    );
    this.showFirstTab();
    if (sessionManager.dataReloadPending) this.reloadData();
  }

  /** Null until it is loaded. */
  get userProfile() {
    return sessionManager.userProfile;
  }

  get tabs() {
    return homeTabs(this);
  }

  setSelectedTab(tab: HomeTab) {
    if (tab === this.selectedTab) return;
    this.selectedTab = tab;
    this.notifyListeners();
  }

  /** Asks the care team for one; whether the request has arrived. */
  requestAppointment() {
    return getIt(TasksRepository).requestAppointmentCall();
  }

  /** The tabs are other ones now. */
  private showFirstTab() {
    this.selectedTab = this.tabs[0];
    this.notifyListeners();
  }

  /** Loads anew what the tabs show. */
  refresh() {
    if (!sessionManager.isLoggedIn) return;
    getIfMade(MeasurementController)?.getLastMeasurements().catch(Utils.logFailure);
    getIfMade(TaskController)?.getTasks().catch(Utils.logFailure);
  }

  /** A logout has emptied the controllers that live on. Those that nobody has used yet load by themselves. */
  private reloadData() {
    sessionManager.dataReloadPending = false;
    const loads = [
      getIfMade(SurveyController)?.getSurveys(),
      getIfMade(MeasurementController)?.loadData(),
      getIfMade(PatientController)?.getData(),
      getIfMade(NotificationController)?.getNotifications(),
    ];
    for (const load of loads) load?.catch(Utils.logFailure);
    getIfMade(TaskController)?.init();
  }
}
