import { rootNavigator } from '@/core/navigation/navigator';
import { PermissionsDialogWidget } from '@/core/ui/permissions.dialog';
import { platform } from '@/platform/platform';

const needed = ['camera', 'microphone'] as const;

/** Whether camera and microphone may be used; asks for them when nobody has decided yet. */
export async function getVideoCallPermission(): Promise<boolean> {
  const statuses = await Promise.all(needed.map((each) => platform.permissions.check(each)));
  // Whoever has refused for good is not asked again: the phone wouldn't. The call then shows what is possible.
  if (!statuses.includes('denied')) return true;
  const isWanted = await rootNavigator.showDialog<boolean>(() => (
    <PermissionsDialogWidget titleKey="privacy.videocall.title" messageKey="privacy.videocall.reason" />
  ));
  if (!isWanted) return false;
  for (const permission of needed) {
    if ((await platform.permissions.request(permission)) !== 'granted') return false;
  }
  return true;
}
