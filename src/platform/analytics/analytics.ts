/** Usage events and crashes for the operator. Neither may hold health data or secrets. */
export interface Analytics {
  logEvent(name: string, parameters?: Record<string, string | number>): Promise<void>;
  setUserProperty(name: string, value: string): Promise<void>;
  setCrashCollectionEnabled(isEnabled: boolean): Promise<void>;
  recordError(error: unknown): Promise<void>;
}
