import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { sessionManager } from '@/core/session/session_manager';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import * as Utils from '@/utils/utils';

/** The way out for whoever can't or won't do what stands between the sign-in and home. */
export function SignOutButton() {
  const texts = useLocalizations();
  const [isSigningOut, setSigningOut] = useState(false);

  function signOut() {
    setSigningOut(true);
    sessionManager.logOut().catch(Utils.logFailure);
  }

  return (
    <AppButtonWidget
      text={texts.text('homeDrawer.endSession')}
      isLoading={isSigningOut}
      outlined
      onTap={signOut}
    />
  );
}
