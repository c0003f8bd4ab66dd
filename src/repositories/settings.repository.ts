import { getIt, register } from '@/core/injection/get_it';
import {
  type FeaturePreferencesModel,
  type HealthPreferencesModel,
  type PreferenceType,
  UserPreferencesModel,
} from '@/models/user_preferences.model';
import { BaseRepository } from '@/network/base_repository';
import { SettingsDataSource } from './settings.data_source';

export class SettingsRepository extends BaseRepository {
  constructor(private readonly dataSource: SettingsDataSource) {
    super();
  }

  /** Never fails: without an answer every feature is as the defaults say. */
  getUserPreferences() {
    return this.attempt(
      'getUserPreferences',
      () => this.dataSource.getUserPreferences(),
      UserPreferencesModel.blank,
    );
  }

  /** Whether the server keeps the group from now on. */
  setUserPreferences(preferences: HealthPreferencesModel | FeaturePreferencesModel, type: PreferenceType) {
    const work = () => this.dataSource.setUserPreferences(preferences, type);
    return this.succeeds('setUserPreferences', work);
  }
}

register(SettingsRepository, () => new SettingsRepository(getIt(SettingsDataSource)));
