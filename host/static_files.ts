import { basename, dirname } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import { type Context, Hono, type MiddlewareHandler } from 'hono';
import { compress } from 'hono/compress';

/** The built application. A route of the application, which is no file, is answered with its start page. */
export function staticFiles(folder: string): Hono {
  const app = new Hono();
  app.use(compress());
  app.use(unchanged);
  app.use(serveStatic({ root: folder, onFound: cacheRule }));
  app.use(async (c, next) => {
    if (basename(c.req.path).includes('.')) return next();
    return serveStatic({ root: folder, path: 'index.html', onFound: cacheRule })(c, next);
  });
  return app;
}

/** The build names a file in `assets/` after its content, as in `main-DkR2x_9a.js`. */
function cacheRule(path: string, c: Context): void {
  const named = basename(dirname(path)) === 'assets' && /-[\w-]{8}\.\w+$/.test(path);
  c.header('cache-control', named ? 'public, max-age=31536000, immutable' : 'no-cache');
}

const unchanged: MiddlewareHandler = async (c, next) => {
  await next();
  const modified = c.res.headers.get('last-modified');
  if (!modified || c.res.status !== 200 || c.req.header('if-modified-since') !== modified) return;
  await c.res.body?.cancel();
  c.res = new Response(null, { status: 304, headers: c.res.headers });
};
