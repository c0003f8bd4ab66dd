import { rootNavigator } from './navigator';
import type { PageRoute } from './route_entry';
import { type RouteArguments, type RouteName, Router } from './router';

/** Where an entry of a menu leads, with what the screen needs to know. */
export type Destination = {
  [Name in RouteName]: undefined extends RouteArguments<Name>
    ? { route: Name; args?: RouteArguments<Name> }
    : { route: Name; args: RouteArguments<Name> };
}[RouteName];

export const pageOf = ({ route, args }: Destination) => Router.generateRoute(route, args)!;

/** Opens a screen from a menu that stays open below it, or in another way than by its name. */
export function openDestination(
  destination: Destination,
  routeOf = (page: PageRoute['page']): PageRoute => ({ page }),
) {
  return rootNavigator.push(routeOf(() => pageOf(destination)));
}
