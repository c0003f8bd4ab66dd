import { rootNavigator } from '@/core/navigation/navigator';
import type { TermsOfUseScreenController } from '../domain/terms_of_use_screen.controller';

/** What may follow the terms. */
export type NextRoute = '/login_method_screen' | '/home_screen';

/** Leads on from accepted terms; an expired password is changed first. */
export async function goOn(controller: TermsOfUseScreenController, nextRoute: NextRoute) {
  const currentPasswordKey = controller.takeCurrentPassword();
  if (controller.passwordChange) {
    await rootNavigator.replaceNamed('/change_password_screen', {
      firstTimeLoginKey: true,
      currentPasswordKey,
    });
  } else {
    await rootNavigator.replaceNamed(nextRoute);
  }
}
