import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { PreferenceType } from '@/models/user_preferences.model';
import { SettingsRepository } from '@/repositories/settings.repository';

const groupFields = {
  [PreferenceType.health]: 'healthPreferences',
  [PreferenceType.features]: 'featurePreferences',
} as const;

/**
 * Changes a group of preferences, here for as long as the person stays signed in, and for good once the server has
 * it. Whether the server has it.
 */
export async function changePreferences(
  type: PreferenceType,
  changes: object,
  onChanged: () => void,
): Promise<boolean> {
  const { username } = sessionManager.credentials;
  // The defaults that stand in for an unknown group must not replace the person's own.
  const isKnown = sessionManager.arePreferencesKnown || (await sessionManager.getUserPreferences());
  if (type === PreferenceType.features && sessionManager.featurePreferences.locked) return true;
  const group = groupFields[type];
  const changed = sessionManager[group].copyWith(changes);
  const isKept = isKnown && (await getIt(SettingsRepository).setUserPreferences(changed, type));
  // Somebody else may have signed in meanwhile.
  if (sessionManager.credentials.username !== username) return isKept;
  Object.assign(sessionManager, { [group]: changed });
  onChanged();
  return isKept;
}
