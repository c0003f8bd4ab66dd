import { rootNavigator } from '@/core/navigation/navigator';
import type { Page, PageRoute } from '@/core/navigation/route_entry';
import type { MessageType } from '@/core/ui/message_type';

const textSize = 17;

interface MessageOptions {
  /** The colour over what lies below, as a class. */
  barrierColor?: string;
}

/** Reports how something went, in a panel at the bottom. Done when the panel has closed, after three seconds. */
export async function showMessageDialog(
  message: string,
  type: MessageType,
  { barrierColor = 'bg-black/50' }: MessageOptions = {},
) {
  // Loaded here, since those who only log or format need no screen.
  const { MessageDialog } = await import('@/core/ui/message.dialog');
  const panel = () => <MessageDialog type={type} message={message} textSize={textSize} />;
  await rootNavigator.showDialog(panel, {
    barrier: barrierColor,
    isDismissible: false,
    transition: 'panel',
  });
}

/** The way in which side panels open screens: `rootNavigator.push(Utils.createEndDrawerRoute(…))`. */
export const createEndDrawerRoute = (page: () => Promise<Page>): PageRoute => ({
  page,
  transition: 'drawer',
});
