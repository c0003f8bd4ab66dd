import { platform } from '@/platform/platform';

const two = (value: number) => String(value).padStart(2, '0');

/** Local time without a zone. Error reports find entries by exactly this form. */
export function logStamp(time: Date) {
  const day = `${String(time.getFullYear()).padStart(4, '0')}-${two(time.getMonth() + 1)}-${two(time.getDate())}`;
  const clock = `${two(time.getHours())}:${two(time.getMinutes())}:${two(time.getSeconds())}`;
  return `${day}T${clock}.${String(time.getMilliseconds()).padStart(3, '0')}`;
}

async function append(entry: string) {
  try {
    await platform.logFile.append(entry);
  } catch (error) {
    // Logging never stops who logs.
    console.error('The log could not be written', error);
  }
}

/** Adds an information entry to the log. Callers need not wait. */
export function log(message: unknown): Promise<void> {
  console.info(String(message));
  return append(`I ${logStamp(new Date())}: ${message}\n`);
}

/** Adds an error entry, with the stack trace when there is one. */
export function logError(error: unknown, stackTrace?: string): Promise<void> {
  console.error(String(error));
  if (stackTrace) console.error(stackTrace);
  const trace = stackTrace ? `${stackTrace}\n` : '';
  return append(`E ${logStamp(new Date())}: ${error}\n${trace}`);
}

/** For promises that nobody waits for: `work().catch(Utils.logFailure)`. */
export function logFailure(error: unknown) {
  void logError(error, error instanceof Error ? error.stack : undefined);
}

/** Whether the work was done. Why it wasn't is logged. */
export const succeeds = (work: Promise<unknown>): Promise<boolean> =>
  work.then(
    () => true,
    (error) => {
      logFailure(error);
      return false;
    },
  );
