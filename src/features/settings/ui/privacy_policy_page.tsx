import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { platform } from '@/platform/platform';
import { privacyPolicyUrl } from '../domain/privacy_policy';

/** Shows the operator's own page. */
export function SettingsPrivacyPolicyWidget() {
  const texts = useLocalizations();
  const [page] = useState(() => platform.webViews.open(privacyPolicyUrl()!, 'PrivacyPolicy'));
  const [isLoading, setLoading] = useState(true);
  return (
    <div className="relative h-full">
      {isLoading && <LoadingIndicator className="absolute inset-0" />}
      <iframe
        className={`size-full ${isLoading ? 'opacity-0' : ''}`}
        title={texts.text('settingsScreen.privacyPolicy')}
        src={page.source}
        onLoad={() => setLoading(false)}
      />
    </div>
  );
}
