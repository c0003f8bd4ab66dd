/**
 * The application's own, beside the text and in the phone's status bar; there only the shape counts. They come from
 * the parts that the worker has stored: a browser shows no notification before it has its pictures, and on a line that
 * has gone silent a call would be announced long after its end.
 */
export async function notificationPictures() {
  const [icon, badge] = await Promise.all(['/notification-icon.png', '/notification-badge.png'].map(stored));
  return { icon, badge };
}

/** Undefined where nothing can be found: the notification comes without it. */
async function stored(path: string): Promise<string | undefined> {
  const picture = await caches.match(path, { ignoreSearch: true }).catch(console.warn);
  if (!picture) return undefined;
  const bytes = new Uint8Array(await picture.arrayBuffer());
  return `data:image/png;base64,${btoa(String.fromCharCode(...bytes))}`;
}
