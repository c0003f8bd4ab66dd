import { rootNavigator } from './navigator';
import type { PageRoute } from './route_entry';
import { type RouteArguments, type RouteName, Router } from './router';

/** Screens that menus name before the route table has them. */
type ComingRoute = '/patient_geolocation_screen';

type Known = {
  [Name in RouteName]: undefined extends RouteArguments<Name>
    ? { route: Name; args?: RouteArguments<Name> }
    : { route: Name; args: RouteArguments<Name> };
}[RouteName];

/**
 * Where an entry of a menu leads. As soon as the route table has a screen, its arguments are checked and the entry
 * shows: nobody has to touch the menu.
 */
export type Destination = Known | { route: Exclude<ComingRoute, RouteName>; args?: object };

export const isAvailable = ({ route }: Destination) => Router.hasRoute(route);

export const pageOf = ({ route, args }: Destination) => Router.generateRoute(route, args)!;

/** Opens a screen from a menu that stays open below it, or in another way than by its name. */
export function openDestination(
  destination: Destination,
  routeOf = (page: PageRoute['page']): PageRoute => ({ page }),
) {
  return rootNavigator.push(routeOf(() => pageOf(destination)));
}
