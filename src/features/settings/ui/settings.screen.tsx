import type { ComponentType } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { useBackGuard, useRoute, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { SettingsController } from '../domain/settings.controller';
import { SettingsPage } from '../domain/settings_page';
import { SettingsFeaturesWidget } from './features_page';
import { FirstPage } from './first_page';
import { SettingsLicencesWidget } from './licences_page';
import { SettingsLoginOptionsWidget } from './login_options_page';
import { SettingsNotificationsWidget } from './notifications_page';
import { SettingsPrivacyPolicyWidget } from './privacy_policy_page';
import { SettingsSyncWithWidget } from './sync_with_page';
import { SettingsWebrtcTestWidget } from './webrtc_test_page';

export const page = (): Page => ({
  Screen: SettingsScreen,
  controller: new SettingsController(),
});

const pages: Record<SettingsPage, { title: TextKey; Body: ComponentType }> = {
  first: { title: 'settingsScreen.title', Body: FirstPage },
  notifications: { title: 'settingsScreen.notifications', Body: SettingsNotificationsWidget },
  login: { title: 'settingsScreen.loginWith', Body: SettingsLoginOptionsWidget },
  syncWith: { title: 'settingsScreen.synchronizeWith', Body: SettingsSyncWithWidget },
  features: { title: 'settingsScreen.features', Body: SettingsFeaturesWidget },
  webrtcTest: { title: 'settingsScreen.webrtcTest.title', Body: SettingsWebrtcTestWidget },
  privacyPolicy: { title: 'settingsScreen.privacyPolicy', Body: SettingsPrivacyPolicyWidget },
  licences: { title: 'settingsScreen.licences', Body: SettingsLicencesWidget },
};

/** One screen with pages inside it; the way back leads through the first. */
function SettingsScreen() {
  const texts = useLocalizations();
  const route = useRoute();
  const controller = useRouteController(SettingsController);
  const { title, Body } = pages[controller.currentPage];

  /** Whether there was a page to leave. */
  function leavePage() {
    if (controller.currentPage === SettingsPage.first) return false;
    controller.setCurrentPage(SettingsPage.first);
    return true;
  }
  useBackGuard(() => !leavePage());

  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget
        title={texts.text(title)}
        leading={<BackButtonAppBarWidget onTap={() => leavePage() || route.close()} />}
      />
      <div
        key={controller.currentPage}
        className="min-h-0 grow overflow-y-auto px-20 pt-8 pb-[calc(var(--unit)*20+env(safe-area-inset-bottom))]"
      >
        <Body />
      </div>
    </main>
  );
}
