import { useEffect } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import * as Utils from '@/utils/utils';

export function HomeScreen() {
  const texts = useLocalizations();
  useEffect(() => {
    sessionManager.setFirstTimeLogin().catch(Utils.logFailure);
  }, []);

  return (
    <main data-testid="home" className="grid h-full content-center gap-20 px-20 text-center">
      <h1 className="text-20 font-bold">{sessionManager.userProfile?.name}</h1>
      {sessionManager.hasProfile(['USR', 'INS']) && (
        <AppButtonWidget
          text={texts.text('measurementScreen.title')}
          onTap={() => rootNavigator.pushNamed('/measurement_screen')}
        />
      )}
      <AppButtonWidget
        text={texts.text('homeDrawer.logOut')}
        outlined
        onTap={() => sessionManager.logOut()}
      />
    </main>
  );
}
