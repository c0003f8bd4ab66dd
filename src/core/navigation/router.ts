import type { Page } from './route_entry';

/** Every screen that can be opened by name; the application fills it in. */
// biome-ignore lint/suspicious/noEmptyInterface: features are no business of the core.
export interface RouteTable {}

type Opened<Name extends RouteName> = Awaited<ReturnType<RouteTable[Name]>>['page'];

export type RouteName = keyof RouteTable;
export type RouteArguments<Name extends RouteName> = Parameters<Opened<Name>>[0];
export type RouteResult<Name extends RouteName> = ReturnType<Opened<Name>>['result'];

export const Router = {
  /** Set before any screen is loaded. */
  routes: {} as RouteTable,

  hasRoute: (name: string): name is RouteName => Object.hasOwn(Router.routes, name),

  /** Undefined for a name that the table lacks. */
  generateRoute(name: string, args: unknown): Promise<Page> | undefined {
    if (!Router.hasRoute(name)) return undefined;
    return Router.routes[name]().then(({ page }) => (page as (args: unknown) => Page)(args));
  },

  /** Loads screens ahead of their first use. */
  async preload(...names: RouteName[]) {
    await Promise.all(names.map((name) => Router.routes[name]()));
  },
};
