import { type InstanceName, people } from '../people';
import { Account } from './account';
import { type CareTask, carePlan } from './care_plan';
import { Chats, seedConversation } from './chats';
import { ClinicalRecord, seedClinicalRecord } from './clinical_record';
import { type Device, seededDevices } from './devices';
import { Files } from './files';
import { type FavoriteFood, type OwnRecipe, seededFoods, seededRecipes } from './foods';
import { type HelpVideo, seededHelpVideos } from './help_videos';
import { type Measurement, seededMeasurements } from './measurements';
import { type Notification, seededNotifications } from './notifications';
import type { Questionnaire } from './questionnaires';
import { type RecordedActivity, seededRecordedActivities } from './recorded_activities';
import { type Reminder, seededReminders } from './reminders';
import { type Session, seededSurveys } from './surveys';
import { seedWhereabouts, Whereabouts } from './whereabouts';

/** An outcome that someone sent for a task. */
export interface Completion {
  idTask: number;
  periodIndex: number;
  done: boolean;
  expired: boolean;
  observations: string;
  username: string;
  at: string;
}

/** What a phone gets while the application is not in front. */
export interface PushMessage {
  token: string;
  data: Record<string, string>;
}

/** An e-mail or text message that the platform sent to someone. */
export interface Message {
  username: string;
  method: 'EMAIL' | 'SMS';
  text: string;
}

/** Everything that one instance of the platform holds. Built anew, it is the same on every day. */
export class PlatformData {
  readonly accounts: Account[];
  readonly tasks: CareTask[];
  /** In the order in which they arrived. */
  readonly completions: Completion[] = [];
  /** When the calls of appointments began. */
  readonly callTimes: Pick<Completion, 'idTask' | 'periodIndex' | 'at'>[] = [];
  /** The patients who have asked for a call. */
  readonly callRequests: string[] = [];
  readonly messages: Message[] = [];
  readonly reminders: Reminder[];
  readonly measurements: Measurement[] = [];
  readonly recordedActivities: RecordedActivity[];
  readonly devices: Device[];
  readonly notifications: Notification[];
  readonly surveys: Session[];
  readonly helpVideos: HelpVideo[];
  readonly favoriteFoods: FavoriteFood[];
  readonly recipes: OwnRecipe[];
  readonly clinicalRecord = new ClinicalRecord();
  readonly files = new Files();
  readonly whereabouts = new Whereabouts();
  readonly chats: Chats;
  /** The user of each registered push token. */
  readonly pushTokens = new Map<string, string>();
  /** Push messages on their way to the phones. */
  readonly pushes: PushMessage[] = [];
  readonly errorReports: Record<string, unknown>[] = [];

  constructor(instance: InstanceName, today = new Date()) {
    this.accounts = people.filter((person) => person.instance === instance).map((each) => new Account(each));
    const isMain = instance === 'rosewood';
    this.tasks = isMain ? carePlan(today) : [];
    this.reminders = isMain ? seededReminders(today) : [];
    this.recordedActivities = isMain ? seededRecordedActivities(today) : [];
    this.notifications = isMain ? seededNotifications(today) : [];
    this.surveys = isMain ? seededSurveys(today) : [];
    this.helpVideos = isMain ? seededHelpVideos() : [];
    this.favoriteFoods = isMain ? seededFoods() : [];
    this.recipes = isMain ? seededRecipes() : [];
    if (isMain) seedClinicalRecord(this.clinicalRecord, today);
    if (isMain) seedWhereabouts(this.whereabouts, today);
    this.chats = new Chats(this.accounts);
    if (isMain) seedConversation(this.chats, this.accounts, this.files, today);
    const usernames = this.accounts.map((account) => account.username);
    this.devices = seededDevices(
      isMain ? ['anna', 'marco'] : ['nora'],
      isMain ? ['anna', 'oscar'] : ['nora'],
      usernames,
    );
    for (const { person } of this.accounts) {
      for (const measurement of seededMeasurements(person, today)) this.addMeasurement(measurement);
    }
  }

  account(username: string) {
    return this.accounts.find((account) => account.username === username);
  }

  addMeasurement(measurement: Omit<Measurement, 'id'>) {
    this.measurements.push({ ...measurement, id: 50001 + this.measurements.length });
  }

  /** Gives a questionnaire to a patient. */
  addSurvey(quiz: Questionnaire, username: string, start: Date, end: Date) {
    const id = 1 + Math.max(6000, ...this.surveys.map((session) => session.id));
    this.surveys.push({ id, quiz, username, state: 'NEW', start, end, submitted: null, answers: new Map() });
  }
}
