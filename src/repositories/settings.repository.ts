import { getIt, register } from '@/core/injection/get_it';
import type {
  FeaturePreferencesModel,
  HealthPreferencesModel,
  PreferenceType,
} from '@/models/user_preferences.model';
import { BaseRepository } from '@/network/base_repository';
import { SettingsDataSource } from './settings.data_source';

export class SettingsRepository extends BaseRepository {
  constructor(private readonly dataSource: SettingsDataSource) {
    super();
  }

  /** Null when they can't be read. */
  getUserPreferences() {
    return this.attempt('getUserPreferences', () => this.dataSource.getUserPreferences(), null);
  }

  /** Whether the server keeps the group from now on. */
  setUserPreferences(preferences: HealthPreferencesModel | FeaturePreferencesModel, type: PreferenceType) {
    const work = () => this.dataSource.setUserPreferences(preferences, type);
    return this.succeeds('setUserPreferences', work);
  }
}

register(SettingsRepository, () => new SettingsRepository(getIt(SettingsDataSource)));
