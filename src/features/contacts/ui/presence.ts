import { useConnectivity } from '@/core/connectivity/use_connectivity';
import type { TextKey } from '@/core/localization/text_key';
import { ContactState } from '@/models/contact.model';
import { AppColors, type HexColor } from '@/resources/app_colors';

interface Presence {
  color: HexColor;
  text: TextKey;
}

/** How it is shown whether somebody is there; nothing where the server doesn't tell. */
const presences: Partial<Record<ContactState, Presence>> = {
  [ContactState.onLine]: { color: AppColors.goodGreen85, text: 'chatScreen.online' },
  [ContactState.offLine]: { color: AppColors.darkBlue30, text: 'chatScreen.offline' },
  [ContactState.busy]: { color: AppColors.errorRed85, text: 'chatScreen.busy' },
  [ContactState.away]: { color: AppColors.alertYellow80, text: 'chatScreen.away' },
};

/** Without a network nobody knows. */
export function usePresence(state: ContactState): Presence | null {
  const isOnline = useConnectivity();
  return (isOnline && presences[state]) || null;
}
