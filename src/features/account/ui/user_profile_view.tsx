import { ViewState } from '@/core/domain/base_controller';
import { useController } from '@/core/domain/use_controller';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import type { UserProfileScreenController } from '../domain/user_profile.controller';
import { UserProfileBody } from './user_profile_body';
import { UserProfileInfoWidget } from './user_profile_info.widget';

/** A profile below whatever bar its screen has: the person's own, or only the details of a carer's patient. */
export function UserProfileView({ controller }: { controller: UserProfileScreenController }) {
  const { viewState, userProfile, isOwnProfile } = useController(controller);
  if (viewState === ViewState.error) return <UserProfileErrorWidget controller={controller} />;
  if (!userProfile) return <LoadingIndicator />;
  if (isOwnProfile) return <UserProfileBody controller={controller} profile={userProfile} />;
  return (
    <div className="min-h-0 grow overflow-y-auto">
      <UserProfileInfoWidget profile={userProfile} />
    </div>
  );
}

const UserProfileErrorWidget = ({ controller }: { controller: UserProfileScreenController }) => (
  <LoadingFailure onRetry={() => void controller.load().catch(Utils.logFailure)} />
);
