import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { platform } from '@/platform/platform';
import { privacyPolicyUrl } from '../domain/privacy_policy';
import { FramedPage } from './framed_page';

/** Shows the operator's own page. */
export function SettingsPrivacyPolicyWidget() {
  const texts = useLocalizations();
  const [page] = useState(() => platform.webViews.open(privacyPolicyUrl()!, 'PrivacyPolicy'));
  return <FramedPage title={texts.text('settingsScreen.privacyPolicy')} source={page.source} />;
}
