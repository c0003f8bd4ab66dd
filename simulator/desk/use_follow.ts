/*
 * Ties a component to a notifier: after a notice React compares version numbers and draws again if
 * they differ.
 */
import { useCallback, useSyncExternalStore } from 'react';
import type { ChangeNotifier } from '@/core/domain/change_notifier';

/** Draws the component again after each change. */
export function useFollow<T extends ChangeNotifier>(notifier: T): T {
  // Kept the same between drawings, as React subscribes anew whenever it gets another function.
  const subscribe = useCallback((listener: () => void) => notifier.addListener(listener), [notifier]);
  useSyncExternalStore(subscribe, () => notifier.version);
  return notifier;
}
