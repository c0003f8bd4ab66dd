import { useEffect } from 'react';
import { useController } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';

/** Lets the phone be turned while the screen lies on top; all others are held upright. */
export function useFreeOrientation() {
  const route = useRoute();
  const isOnTop = useController(rootNavigator).entries.at(-1) === route;
  useEffect(() => {
    if (!isOnTop) return;
    platform.screen.unlockOrientation().catch(Utils.logFailure);
    return () => void platform.screen.lockPortrait().catch(Utils.logFailure);
  }, [isOnTop]);
}
