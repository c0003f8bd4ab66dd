import type { ReactNode } from 'react';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { useRouteController } from '@/core/navigation/route_context';
import { sessionManager } from '@/core/session/session_manager';
import { LabelizedButtonWidget } from '@/core/ui/labelized_button.widget';
import type { ImageAsset } from '@/resources/image_assets';
import { privacyPolicyUrl } from '../domain/privacy_policy';
import { SettingsController } from '../domain/settings.controller';
import { SettingsPage } from '../domain/settings_page';
import { openErrorReport } from './error_reporting.dialog';

/** What there is to set, and what there is to know. */
export function FirstPage() {
  const texts = useLocalizations();
  const { featurePreferences } = useRouteController(SettingsController);
  const mayChooseFeatures = sessionManager.hasProfile(['USR', 'INS', 'FCT']) && !featurePreferences.locked;
  return (
    <>
      <Section title={texts.text('settingsScreen.generalSettings')}>
        <PageRow
          page={SettingsPage.notifications}
          label="settingsScreen.notifications"
          icon="assets/images/push-notification.svg"
        />
        {sessionManager.isPatient && (
          <PageRow
            page={SettingsPage.syncWith}
            label="settingsScreen.synchronizeWith"
            icon="assets/images/synchronize.svg"
          />
        )}
        <PageRow page={SettingsPage.login} label="settingsScreen.loginWith" icon="assets/images/access.svg" />
        {mayChooseFeatures && (
          <PageRow
            page={SettingsPage.features}
            label="settingsScreen.features"
            icon="assets/images/synchronize.svg"
          />
        )}
        <PageRow
          page={SettingsPage.webrtcTest}
          label="settingsScreen.webrtcTest.title"
          icon="assets/images/synchronize.svg"
        />
      </Section>
      <Section title={texts.text('settingsScreen.about')}>
        {privacyPolicyUrl() && (
          <PageRow
            page={SettingsPage.privacyPolicy}
            label="settingsScreen.privacyPolicy"
            icon="assets/images/privacy-policy.svg"
          />
        )}
        <PageRow page={SettingsPage.licences} label="settingsScreen.licences" icon="assets/images/file.svg" />
        <LabelizedButtonWidget
          label={texts.text('settingsScreen.reportError')}
          iconAsset="assets/images/report.svg"
          testId="SettingsPage.report"
          onTap={openErrorReport}
        />
      </Section>
      <p className="text-center font-semibold text-16">
        {texts.text('settingsScreen.version')} {ConfigHolder.appVersion}
      </p>
    </>
  );
}

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="pb-32">
    <h2 className="pb-8 font-semibold text-16">{title}</h2>
    {children}
  </section>
);

function PageRow({ page, label, icon }: { page: SettingsPage; label: TextKey; icon: ImageAsset }) {
  const texts = useLocalizations();
  const controller = useRouteController(SettingsController);
  return (
    <LabelizedButtonWidget
      label={texts.text(label)}
      iconAsset={icon}
      testId={`SettingsPage.${page}`}
      onTap={() => controller.setCurrentPage(page)}
    />
  );
}
