import { useLocalizations } from '@/core/domain/use_controller';
import { FramedPage } from './framed_page';

/** Shows what the build has written about the works of others. */
export function SettingsLicencesWidget() {
  const texts = useLocalizations();
  return <FramedPage title={texts.text('settingsScreen.licences')} source="/notices.html" />;
}
