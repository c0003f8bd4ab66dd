/** What the settings can show. */
export enum SettingsPage {
  first = 'first',
  privacyPolicy = 'privacyPolicy',
  login = 'login',
  notifications = 'notifications',
  features = 'features',
  webrtcTest = 'webrtcTest',
}
