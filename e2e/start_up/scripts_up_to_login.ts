import { gzipSync } from 'node:zlib';
import type { Page } from 'playwright-core';

/** Starts the application in a browser that has nothing of it, and answers the size of its scripts, gzipped. */
export async function scriptBytesUpToLogin(page: Page, url: string): Promise<number> {
  const scripts: Promise<Buffer>[] = [];
  page.on('response', (response) => {
    if (response.headers()['content-type']?.includes('javascript')) scripts.push(response.body());
  });
  await page.goto(url);
  await page.getByPlaceholder('User name').waitFor();
  const sizes = (await Promise.all(scripts)).map((script) => gzipSync(script).length);
  return sizes.reduce((sum, size) => sum + size, 0);
}
