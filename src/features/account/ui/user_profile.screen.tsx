import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import * as Utils from '@/utils/utils';
import { UserProfileScreenController } from '../domain/user_profile.controller';
import { UserProfileView } from './user_profile_view';

export const page = (): Page => {
  const controller = new UserProfileScreenController();
  return { Screen: UserProfileScreen, controller, whileOpen: () => openUserProfile(controller) };
};

/** What the person has chosen counts once they leave, however they do it. */
function openUserProfile(controller: UserProfileScreenController) {
  controller.load().catch(Utils.logFailure);
  return () => void controller.saveProfile().catch(Utils.logFailure);
}

function UserProfileScreen() {
  const controller = useRouteController(UserProfileScreenController);
  return (
    <main className="flex h-full flex-col">
      <CustomAppBarWidget
        titleWidget={<span />}
        leading={<BackButtonAppBarWidget backgroundColor="bg-white/15" iconColor="text-white" />}
        backgroundColor="bg-readable-blue"
      />
      <UserProfileView controller={controller} />
    </main>
  );
}
