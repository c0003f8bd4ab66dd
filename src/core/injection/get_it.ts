// biome-ignore lint/suspicious/noExplicitAny: any class can be a key, an abstract one too.
type Type<T> = abstract new (...values: any[]) => T;

const factories = new Map<Type<unknown>, () => unknown>();
const instances = new Map<Type<unknown>, unknown>();

/**
 * Says how the application's one instance of a type is made. A module registers its own classes, so whoever
 * can name a type can look it up, and a feature is loaded only when something of it is used.
 */
export function register<T>(type: Type<T>, factory: () => T) {
  factories.set(type, factory);
  instances.delete(type);
}

/** The one instance of a data source, a repository or an application-wide controller, made at its first lookup. */
export function getIt<T>(type: Type<T>): T {
  if (!instances.has(type)) {
    const factory = factories.get(type);
    if (!factory) throw new Error(`${type.name} is not registered`);
    instances.set(type, factory());
  }
  return instances.get(type) as T;
}

/** The instance if something has looked it up before: for work that only matters to what is in use. */
export const getIfMade = <T>(type: Type<T>) => instances.get(type) as T | undefined;
