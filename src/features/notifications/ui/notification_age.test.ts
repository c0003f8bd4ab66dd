import { beforeAll, expect, test, vi } from 'vitest';
import { appLocalizations } from '@/core/localization/app_localizations';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { getNotificationAge } from './notification_age';

beforeAll(async () => {
  installPlatform(testPlatform());
  await translator.init(supportedLanguages.en);
});

test.each([
  ['2026-05-04T12:30:00.000Z', 'Now'],
  ['2026-05-04T11:59:01.000Z', 'Now'],
  ['2026-05-04T11:59:00.000Z', '1 min ago'],
  ['2026-05-04T10:59:00.000Z', '1 hour ago'],
  ['2026-05-03T13:00:00.000Z', '23 hours ago'],
  ['2026-05-02T13:00:00.000Z', '1 day ago'],
  ['2026-05-02T12:00:00.000Z', '2 days ago'],
  ['yesterday', ''],
  [null, ''],
])('at noon, a notification of %s is dated "%s"', (date, age) => {
  vi.useFakeTimers({ now: new Date('2026-05-04T12:00:00.000Z') });
  expect(getNotificationAge(date, appLocalizations)).toBe(age);
  vi.useRealTimers();
});
