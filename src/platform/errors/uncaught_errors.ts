/** Says that sizes go on changing in the next picture: nothing has failed. The browser reports it as an error. */
const isNotice = ({ message }: ErrorEvent) => message.startsWith('ResizeObserver loop');

/**
 * Errors that nothing has caught, promises included, of this context of the application. Answers the function
 * that ends it.
 */
export function onUncaughtError(listener: (error: unknown) => void): () => void {
  const onError = (event: ErrorEvent) => {
    if (!isNotice(event)) listener(event.error ?? event.message);
  };
  const onRejection = (event: PromiseRejectionEvent) => listener(event.reason);
  addEventListener('error', onError);
  addEventListener('unhandledrejection', onRejection);
  return () => {
    removeEventListener('error', onError);
    removeEventListener('unhandledrejection', onRejection);
  };
}
