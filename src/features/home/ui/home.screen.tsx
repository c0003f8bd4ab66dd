import { useEffect } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRouteController } from '@/core/navigation/route_context';
import { sessionManager } from '@/core/session/session_manager';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { DeleteDialog } from '@/core/ui/delete.dialog';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { RoundButton } from '@/core/ui/round_button';
import { HealthTab } from '@/features/measurements/ui/health_tab';
import * as Utils from '@/utils/utils';
import { HomeController } from '../domain/home.controller';

const confirmLoss = async () =>
  (await rootNavigator.showDialog<boolean>(() => <DeleteDialog prefix="unsentTasksDialog" />)) ?? false;

export function HomeScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(HomeController);
  const isPatient = sessionManager.hasProfile(['USR', 'INS']);
  useEffect(() => {
    sessionManager.setFirstTimeLogin().catch(Utils.logFailure);
  }, []);

  return (
    <main data-testid="home" className="flex h-full flex-col">
      <CustomAppBarWidget
        title={controller.name}
        leading={
          <RoundButton
            asset="assets/images/user-data.svg"
            label={texts.text('homeScreen.profile')}
            onTap={() => rootNavigator.pushNamed('/user_profile_screen')}
          />
        }
        trailing={
          controller.isLoggingOut ? (
            <LoadingIndicator className="w-48" />
          ) : (
            <RoundButton
              asset="assets/images/logout.svg"
              label={texts.text('homeDrawer.logOut')}
              onTap={() => controller.logOut(confirmLoss).catch(Utils.logFailure)}
            />
          )
        }
      />
      <div className="min-h-0 grow">{isPatient && <HealthTab />}</div>
      {isPatient && (
        <footer className="p-20">
          <AppButtonWidget
            text={texts.text('measurementScreen.title')}
            onTap={() => rootNavigator.pushNamed('/measurement_screen')}
          />
        </footer>
      )}
    </main>
  );
}
