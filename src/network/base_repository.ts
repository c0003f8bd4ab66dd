// Not all of `Utils`: parts of it stand on repositories.
import { logError } from '@/utils/logging';

/** The base of every repository: what fails is logged and answered with a value that says so. */
export abstract class BaseRepository {
  protected async attempt<T, F = T>(method: string, work: () => Promise<T>, failure: F): Promise<T | F> {
    try {
      return await work();
    } catch (error) {
      this.printError(error, method, error instanceof Error ? error.stack : undefined);
      return failure;
    }
  }

  /** For work without an answer of its own: whether it was done. */
  protected succeeds(method: string, work: () => Promise<unknown>): Promise<boolean> {
    return this.attempt(method, () => work().then(() => true), false);
  }

  /** For callers who tell the person themselves: what fails is logged and thrown again. */
  protected async reported<T>(method: string, work: () => Promise<T>): Promise<T> {
    try {
      return await work();
    } catch (error) {
      this.printError(error, method, error instanceof Error ? error.stack : undefined);
      throw error;
    }
  }

  printError(error: unknown, method: string, stackTrace?: string) {
    const description = error instanceof Error ? error.message : String(error);
    void logError(`EXCEPTION [${this.constructor.name}, ${method}] => ${description}`, stackTrace);
  }
}
