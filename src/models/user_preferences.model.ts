import { type Codec, flag, named, nested, record, withDefault } from './record';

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
}) {}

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

export class UserPreferencesModel extends record({
  // The server numbers its groups.
  healthPreferences: named('5', healthGroup),
  featurePreferences: named('6', featureGroup),
}) {
  /** What holds until the server's answer is there, and when there is none. */
  static readonly blank = new UserPreferencesModel({
    healthPreferences: HealthPreferencesModel.fromJson({}),
    featurePreferences: FeaturePreferencesModel.fromJson({}),
  });
}
