import type { Analytics } from './analytics';

/** Nobody collects usage events from a browser; a developer sees them in the console. */
const tell = async (...parts: unknown[]) => {
  if (import.meta.env.DEV) console.debug('[Usage]', ...parts);
};

export const browserAnalytics: Analytics = {
  logEvent: (name, parameters) => tell(name, parameters),
  setUserProperty: (name, value) => tell(name, value),
  setCrashCollectionEnabled: (isEnabled) => tell('crash collection', isEnabled),
  recordError: (error) => tell(error),
};
