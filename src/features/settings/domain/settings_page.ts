/** What the settings can show. */
export enum SettingsPage {
  first = 'first',
  privacyPolicy = 'privacyPolicy',
  licences = 'licences',
  login = 'login',
  notifications = 'notifications',
  syncWith = 'syncWith',
  features = 'features',
  webrtcTest = 'webrtcTest',
}
