import { onUncaughtError } from '@/platform/errors/uncaught_errors';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { ErrorReportingController } from './error_reporting.controller';

let isReporting = false;

/** Logs the error and tells the server about it, unless it has heard of one a moment ago. */
export async function reportError(error: unknown, { isSilent }: { isSilent: boolean }) {
  const stackTrace = error instanceof Error ? error.stack : undefined;
  await Utils.logError(error, stackTrace);
  platform.analytics.recordError(error).catch(Utils.logFailure);
  // Errors come in bursts: one report on its way is enough.
  if (isReporting) return;
  isReporting = true;
  try {
    await new ErrorReportingController(error, { stackTrace, isSilent }).sendReport({ isAutomatic: true });
  } finally {
    isReporting = false;
  }
}

/** From here on no error goes unseen. The application goes on after each of them. */
export function installErrorHooks() {
  onUncaughtError((error) => {
    reportError(error, { isSilent: true }).catch(Utils.logFailure);
  });
}

const reportDrawingError = (error: unknown) => {
  reportError(error, { isSilent: false }).catch(Utils.logFailure);
};

/** For `createRoot`: errors while drawing reach the same reports. */
export const drawingErrorHooks = {
  onUncaughtError: reportDrawingError,
  onCaughtError: reportDrawingError,
};
