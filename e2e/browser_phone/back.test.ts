import type { BrowserContext, JSHandle, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import type { Platform } from '../../src/platform/platform.ts';
import { newProfile, openPhone, phoneOf, servePhone } from './phone_page.ts';

let server: Awaited<ReturnType<typeof servePhone>>;
let profile: Awaited<ReturnType<typeof newProfile>>;
let context: BrowserContext;
let page: Page;
let screens: Awaited<ReturnType<typeof openScreens>>;

beforeAll(async () => {
  server = await servePhone();
  profile = await newProfile();
  context = await profile.start();
});

afterAll(async () => {
  await context?.close();
  await profile?.remove();
  await server?.close();
});

beforeEach(async () => {
  const opened = await openPhone(context, server.url);
  page = opened.page;
  screens = await openScreens(opened.phone);
});

afterEach(() => page.close());

/** A stack of screens that only counts: back closes the one on top, unless it refuses. */
const openScreens = (phone: JSHandle<Platform>) =>
  phone.evaluateHandle(({ back }) => {
    const stack = {
      depth: 1,
      presses: 0,
      refuses: false,
      set(depth: number) {
        stack.depth = depth;
        back.setDepth(depth);
      },
    };
    back.onBack(() => {
      stack.presses += 1;
      stack.set(stack.refuses ? stack.depth : stack.depth - 1);
    });
    stack.set(1);
    return stack;
  });

const setDepth = (depth: number) => screens.evaluate((stack, value) => stack.set(value), depth);

const state = () =>
  screens.evaluate(({ depth, presses }) => ({ depth, presses, entry: history.state?.depth ?? 1 }));

test('back closes one screen after the other, then leaves the application', async () => {
  await setDepth(3);
  await expect.poll(state).toEqual({ depth: 3, presses: 0, entry: 3 });
  await page.goBack();
  await expect.poll(state).toEqual({ depth: 2, presses: 1, entry: 2 });
  await page.goBack();
  await expect.poll(state).toEqual({ depth: 1, presses: 2, entry: 1 });
  await page.goBack();
  expect(page.url()).toBe('about:blank');
});

test('a screen that refuses stays, and hears the next press too', async () => {
  await setDepth(2);
  await screens.evaluate((stack) => {
    stack.refuses = true;
  });
  for (const presses of [1, 2, 3]) {
    await page.goBack();
    await expect.poll(state).toEqual({ depth: 2, presses, entry: 2 });
  }
});

test('a screen that closes by itself is no press', async () => {
  await setDepth(5);
  await expect.poll(state).toMatchObject({ entry: 5 });
  await setDepth(2);
  await expect.poll(state).toEqual({ depth: 2, presses: 0, entry: 2 });
});

test('presses and new screens during a movement end at the depth of the screens', async () => {
  for (const pauseMs of [0, 1, 2, 4, 8, 16, 32]) {
    await setDepth(8);
    await expect.poll(state).toMatchObject({ entry: 8 });
    await screens.evaluate(async (stack, pause) => {
      stack.set(3);
      history.back();
      stack.set(6);
      await new Promise((resolve) => setTimeout(resolve, pause));
      history.back();
      history.back();
      stack.set(stack.depth + 1);
    }, pauseMs);
    // Nothing moves any more when the same state is seen twice.
    await expect
      .poll(async () => {
        const before = await state();
        await page.waitForTimeout(100);
        const after = await state();
        return before.entry === after.entry && after.entry === after.depth;
      })
      .toBe(true);
    expect((await state()).depth).toBeGreaterThanOrEqual(3);
  }
});

test('a reload starts with one screen, and back then leaves', async () => {
  await setDepth(4);
  await expect.poll(state).toMatchObject({ entry: 4 });
  await page.reload();
  screens = await openScreens(await phoneOf(page));
  await expect.poll(state).toEqual({ depth: 1, presses: 0, entry: 1 });
  await page.goBack();
  expect(page.url()).toBe('about:blank');
});
