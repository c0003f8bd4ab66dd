import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import { TermsOfUseScreenController } from '@/features/terms_of_use/domain/terms_of_use_screen.controller';
import * as Utils from '@/utils/utils';
import { untilAnswered } from './until_answered';

/** Home opens without an answer about the terms: they are asked for as soon as the server can be reached. */
export function askForConsentLater() {
  const { username } = sessionManager.credentials;
  const terms = getIt(TermsOfUseScreenController);
  untilAnswered(async () => {
    await terms.getTermsOfUseData();
    if (!terms.termsOfUse) return false;
    if (terms.termsOfUse.accepted) return true;
    await nothingElseIsOpen();
    if (sessionManager.isLoggedIn && username === sessionManager.credentials.username) {
      rootNavigator
        .replaceNamed('/terms_of_use_screen', { nextRouteKey: '/home_screen' })
        .catch(Utils.logFailure);
    }
    return true;
  });
}

/** Nobody is torn out of a measurement or a call. */
export async function nothingElseIsOpen() {
  const isAtHome = () => rootNavigator.entries.length === 1;
  if (isAtHome()) return;
  await new Promise<void>((resolve) => {
    const stop = rootNavigator.addListener(() => {
      if (!isAtHome()) return;
      stop();
      resolve();
    });
  });
}
