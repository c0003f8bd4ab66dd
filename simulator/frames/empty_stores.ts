/** Removes all that the application has stored in this browser, before anything of it runs. */
export async function emptyStores() {
  localStorage.clear();
  sessionStorage.clear();
  const workers = await navigator.serviceWorker.getRegistrations();
  const caches = await window.caches.keys();
  const databases = await indexedDB.databases();
  await Promise.all([
    ...workers.map((worker) => worker.unregister()),
    ...caches.map((name) => window.caches.delete(name)),
    ...databases.map(({ name }) => deleteDatabase(name!)),
  ]);
}

const deleteDatabase = (name: string) =>
  new Promise<void>((resolve, reject) => {
    const request = indexedDB.deleteDatabase(name);
    request.onsuccess = () => resolve();
    request.onerror = () => reject(request.error);
  });
