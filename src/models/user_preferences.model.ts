import { type Codec, flag, named, nested, record, withDefault } from './record';

/** The groups of preferences, which are written one at a time. */
export enum PreferenceType {
  health = 'health',
  features = 'features',
}

/** The server numbers its groups. */
export const preferenceCodes = { [PreferenceType.health]: '5', [PreferenceType.features]: '6' } as const;

/** The features that people switch themselves, each with the field that holds it. */
export enum FeaturePreferencesType {
  surveys = 'surveyPreferenceSync',
  helpVideos = 'helpVideosPreferenceSync',
  ocrCapture = 'ocrCapturePreferenceSync',
  nutrition = 'nutritionPreferenceSync',
  passiveMode = 'passiveModePreferenceSync',
  gamification = 'gamificationPreferenceSync',
}

export class HealthPreferencesModel extends record({
  googleFitSync: withDefault(flag, false),
  healthConnectSync: withDefault(flag, false),
}) {}

/** Which features the user has. */
export class FeaturePreferencesModel extends record({
  /** Only the server sets this: the user may not change the features. */
  locked: withDefault(flag, false),
  surveyPreferenceSync: withDefault(flag, true),
  helpVideosPreferenceSync: withDefault(flag, true),
  ocrCapturePreferenceSync: withDefault(flag, false),
  nutritionPreferenceSync: withDefault(flag, false),
  passiveModePreferenceSync: withDefault(flag, false),
  gamificationPreferenceSync: withDefault(flag, false),
}) {
  toggleKey(type: FeaturePreferencesType, value: boolean) {
    return this.copyWith({ [type]: value });
  }
}

/** A group that cannot be read takes its defaults as a whole, and leaves the other group alone. */
const group = <T>(name: string, codec: Codec<T>): Codec<T> => ({
  ...codec,
  read(json) {
    try {
      return codec.read(json);
    } catch (error) {
      console.debug(`UserPreferencesModel: ${name} not defined.`, error);
      return codec.read({});
    }
  },
});

const healthGroup = group(
  'healthPreferences',
  nested(() => HealthPreferencesModel),
);
const featureGroup = group(
  'featurePreferences',
  nested(() => FeaturePreferencesModel),
);

/** Switches that a person has moved, by group. */
export type PreferenceChanges = Partial<Record<PreferenceType, object>>;

export class UserPreferencesModel extends record({
  healthPreferences: named(preferenceCodes.health, healthGroup),
  featurePreferences: named(preferenceCodes.features, featureGroup),
}) {
  /** What holds until the server's answer is there, and when there is none. */
  static readonly blank = new UserPreferencesModel({
    healthPreferences: HealthPreferencesModel.fromJson({}),
    featurePreferences: FeaturePreferencesModel.fromJson({}),
  });

  /** Locked features stay as they are. */
  withChanges({ health = {}, features = {} }: PreferenceChanges) {
    const { healthPreferences, featurePreferences } = this;
    return this.copyWith({
      healthPreferences: healthPreferences.copyWith(health),
      featurePreferences: featurePreferences.copyWith(featurePreferences.locked ? {} : features),
    });
  }
}
