import { useSyncExternalStore } from 'react';
import { connectivityManager } from './connectivity_manager';

const subscribe = (onChange: () => void) => connectivityManager.connectivityChangedStream.listen(onChange);

/** Whether the phone has a network; draws the component again when that changes. */
export const useConnectivity = () =>
  useSyncExternalStore(subscribe, () => connectivityManager.hasConnectivity);
