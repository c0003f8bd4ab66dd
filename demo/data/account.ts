import type { DemoPerson } from '../people';
import { profileOf } from './profiles';
import { type Thresholds, usualThresholds } from './thresholds';

/** What the platform holds about a person's account; starts as the person's traits say. */
export class Account {
  password: string;
  passwordMustChange: boolean;
  termsAccepted: boolean;
  captchaDue: boolean;
  profile: Record<string, unknown>;
  thresholds: Thresholds;
  /** Paths that answer 403, by their beginning. */
  forbidden: string[];
  /** Data types whose readings cannot be stored. */
  unstorable: string[];
  /** When readings and activities from the health stores of this person's phone last arrived. */
  lastUploads: { measurements?: Date; activities?: Date } = {};
  contactChannels = { sms: false, email: true, iptv: false };
  healthPreferences = { googleFitSync: false, healthConnectSync: false };
  featurePreferences = {
    locked: false,
    surveyPreferenceSync: true,
    helpVideosPreferenceSync: true,
    ocrCapturePreferenceSync: true,
    nutritionPreferenceSync: false,
    passiveModePreferenceSync: false,
    gamificationPreferenceSync: false,
  };

  constructor(readonly person: DemoPerson) {
    const { traits } = person;
    this.password = person.password;
    this.passwordMustChange = traits.passwordExpired ?? false;
    this.termsAccepted = !traits.termsToAccept;
    this.captchaDue = traits.alwaysCaptcha ?? false;
    this.profile = profileOf(person);
    this.forbidden = [...(traits.forbidden ?? [])];
    this.unstorable = [...(traits.unstorable ?? [])];
    this.featurePreferences.gamificationPreferenceSync = traits.rewardedTasks !== undefined;
    this.featurePreferences.locked = traits.featuresLocked ?? false;
    this.featurePreferences.nutritionPreferenceSync = traits.notesMeals ?? false;
    this.thresholds = traits.noThresholds ? {} : usualThresholds();
  }

  get username() {
    return this.person.username;
  }

  get idEntity() {
    return this.person.idEntity;
  }

  isIn(profile: string, idInstitution: number) {
    return (this.person.institutions[profile] ?? []).some((each) => each.idInstitution === idInstitution);
  }
}
