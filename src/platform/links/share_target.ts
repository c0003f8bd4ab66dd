import { keepLaunchNews } from '../push/worker_news';
import { worker } from '../worker/worker_scope';

/** Where the browser posts what other applications share; the application's manifest names it too. */
const shareAddress = '/shared-files';

/** Keeps shared files for the application, which the browser opens with them. */
export function receiveSharedFiles() {
  worker.addEventListener('fetch', (event) => {
    const { method, url } = event.request;
    if (method !== 'POST' || new URL(url).pathname !== shareAddress) return;
    event.stopImmediatePropagation();
    event.respondWith(keep(event.request));
  });
}

async function keep(request: Request): Promise<Response> {
  const files = (await request.formData()).getAll('files').filter((value) => value instanceof File);
  await keepLaunchNews({ news: 'sharedFiles', value: files });
  return Response.redirect('/', 303);
}
