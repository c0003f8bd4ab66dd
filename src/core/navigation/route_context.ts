import { createContext, useContext, useEffect } from 'react';
import type { BaseController } from '../domain/base_controller';
import { useController } from '../domain/use_controller';
import type { RouteEntry } from './route_entry';

export const RouteContext = createContext<RouteEntry | undefined>(undefined);

/** The screen or dialog that the component stands in. */
export function useRoute(): RouteEntry {
  const entry = useContext(RouteContext);
  if (!entry) throw new Error('This component stands in no route');
  return entry;
}

/** True below another screen, which hides the one that the component stands in. */
export const CoveredContext = createContext(false);

/** The controller that was made with the route; draws again after each of its changes. */
export function useRouteController<C extends BaseController>(
  type: abstract new (...values: never[]) => C,
): C {
  const { page } = useRoute();
  if (!(page?.controller instanceof type)) throw new Error(`The route has no ${type.name}`);
  return useController(page.controller as C);
}

/** Lets a screen refuse the system's back, or do something of its own with it. */
export function useBackGuard(allowsBack: () => boolean) {
  const entry = useRoute();
  useEffect(() => {
    entry.allowsBack = allowsBack;
    return () => {
      entry.allowsBack = () => true;
    };
  });
}

export const refuseBack = () => false;
