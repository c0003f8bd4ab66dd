import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { sessionManager } from '@/core/session/session_manager';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import * as Utils from '@/utils/utils';
import { isSignOutMeant } from './is_sign_out_meant';

/** The way out for whoever can't or won't do what stands between the sign-in and home. */
export function SignOutButton() {
  const texts = useLocalizations();
  const [isSigningOut, setSigningOut] = useState(false);

  async function signOut() {
    // New terms also come to whoever signed in long ago.
    if (!(await isSignOutMeant())) return;
    setSigningOut(true);
    await sessionManager.logOut();
  }

  return (
    <AppButtonWidget
      text={texts.text('homeDrawer.endSession')}
      isLoading={isSigningOut}
      outlined
      onTap={() => void signOut().catch(Utils.logFailure)}
    />
  );
}
