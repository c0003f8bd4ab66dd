import { mkdir } from 'node:fs/promises';
import { afterAll, beforeEach, type TestContext } from 'vitest';
import { Application } from './application.ts';

const failedFolder = 'dist/failed';

/**
 * The application for the journeys of a file. Each one finds the platform as it was at the start, and its phones are
 * closed after it; when it has failed, its message names a picture of each of them.
 */
export async function startApplication(): Promise<Application> {
  const application = await Application.start();
  beforeEach(({ task, onTestFinished }) => {
    application.platform.reset();
    onTestFinished(async () => {
      if (task.result?.state === 'fail') await keepPictures(application, task);
      await application.closePhones();
    });
  });
  afterAll(() => application.stop());
  return application;
}

async function keepPictures({ phones }: Application, { name, result }: TestContext['task']) {
  await mkdir(failedFolder, { recursive: true });
  const words = name.match(/[\p{L}\d]+/gu)?.join('-');
  const pictures = phones.map(async (phone, index) => {
    const path = `${failedFolder}/${words}-${index + 1}.png`;
    await phone.pictureWithSurroundings(path);
    return path;
  });
  const outcomes = await Promise.allSettled(pictures);
  const lines = outcomes.map((each) =>
    each.status === 'fulfilled' ? each.value : `no picture: ${each.reason}`,
  );
  const error = result?.errors?.at(-1);
  if (error) error.message += `\n\nThe phones at that moment:\n${lines.join('\n')}`;
}
