import { useCallback, useSyncExternalStore } from 'react';
import { appLocalizations } from '../localization/app_localizations';
import type { ChangeNotifier } from './change_notifier';

/** Draws the component again after each change of the controller. */
export function useController<C extends ChangeNotifier>(controller: C): C {
  const subscribe = useCallback((listener: () => void) => controller.addListener(listener), [controller]);
  useSyncExternalStore(subscribe, () => controller.version);
  return controller;
}

export const useLocalizations = () => useController(appLocalizations);
