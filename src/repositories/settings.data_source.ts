import { register } from '@/core/injection/get_it';
import { text } from '@/models/record';
import { UserPreferencesModel } from '@/models/user_preferences.model';
import { dioClient } from '@/network/dio_client';

export class SettingsDataSource {
  async getUserPreferences() {
    const response = await dioClient.get('/rest/Mobile/Preferences');
    const body = response.dataOrFail('Error getting user preferences');
    // The server sends this object as a plain text.
    return UserPreferencesModel.fromJson(JSON.parse(text.read(body)));
  }
}

register(SettingsDataSource, () => new SettingsDataSource());
