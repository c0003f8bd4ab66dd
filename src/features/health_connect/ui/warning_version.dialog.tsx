import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { AlertAction, AlertCard } from '@/core/ui/alert_card';

/** Says that this phone is too old for Health Connect. */
export function WarningVersionDialogWidget() {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <AlertCard
      title={texts.text('core.error')}
      message={texts.text('settingsScreen.healthConnectAndroidVersionError')}
    >
      <AlertAction label="core.close" onTap={() => route.close()} />
    </AlertCard>
  );
}
