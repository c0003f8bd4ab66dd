import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installPlatform } from '@/platform/platform';
import type { TestPlatform } from '@/platform/testing/test_platform';
import * as Utils from '@/utils/utils';
import { ConfigHolder } from '../configuration/config_holder';
import { ViewState } from '../domain/base_controller';
import { sessionManager } from '../session/session_manager';
import { demoPlatform, signedInPhoneAt } from '../testing/demo_session';
import { reportError } from './error_hooks';
import { ErrorReportingController } from './error_reporting.controller';
import { excerptSince } from './log_excerpt';

const demo = await demoPlatform();
let phone: TestPlatform;

beforeEach(async () => {
  phone = await signedInPhoneAt(demo, 'anna');
  await sessionManager.setLastReportDate('');
});
afterEach(() => vi.useRealTimers());

test('an uncaught error reaches the log and the server, which hears of the next after five minutes', async () => {
  const start = Date.now();
  const reportAfter = async (seconds: number) => {
    vi.useFakeTimers({ now: start + seconds * 1000, toFake: ['Date'] });
    await reportError(new Error(`Broken after ${seconds}`), { isSilent: true });
  };
  for (const seconds of [0, 10, 299, 301]) await reportAfter(seconds);

  expect(demo.data.errorReports).toMatchObject([
    { exception: 'Error: Broken after 0', isSilent: true, username: 'anna', phoneModel: 'Phone' },
    { exception: 'Error: Broken after 301' },
  ]);
  expect(demo.data.errorReports[0].applicationLog).toContain('Error: Broken after 0');
  expect(await phone.logFile.readAll()).toContain('Error: Broken after 10\n');
});

test('of a burst of errors the server hears once, and the log holds them all', async () => {
  await Promise.all([1, 2, 3].map((number) => reportError(new Error(`Burst ${number}`), { isSilent: true })));
  expect(demo.data.errorReports).toHaveLength(1);
  expect((await phone.logFile.readAll()).match(/^E .*Burst \d$/gm)).toHaveLength(3);
});

test('what a person reports is sent, whatever the application has just reported by itself', async () => {
  await reportError(new Error('Broken'), { isSilent: false });
  const report = new ErrorReportingController();
  report.comment = 'The screen stayed white';
  await report.sendReport();
  expect(demo.data.errorReports.map(({ userComment }) => userComment)).toEqual([
    expect.stringMatching(/Comment: $/),
    expect.stringMatching(/Comment: The screen stayed white$/),
  ]);
});

test('a report that the server did not take may be tried again at once', async () => {
  demo.faults.add({ path: '*/MobileReport', status: 403, times: 1 });
  const report = new ErrorReportingController('Stopped');
  await report.sendReport();
  expect(report.viewState).toBe(ViewState.error);
  await report.sendReport();
  expect(report.viewState).toBe(ViewState.idle);
  expect(demo.data.errorReports).toHaveLength(1);
});

test('the server takes a report from somebody who is signed out', async () => {
  await sessionManager.logOut({ isForced: true });
  await reportError(new Error('Broken at the start'), { isSilent: true });
  expect(demo.data.errorReports).toMatchObject([{ username: '', profile: '', idInstitution: '[0]' }]);
});

test('what the log says of earlier people stays on the phone', async () => {
  const instances = [demo.url, demo.secondUrl].map((url) => ({ name: url, url }));
  phone.surroundings.remoteConfig.instances = JSON.stringify(instances);
  installPlatform(phone.restart());
  await ConfigHolder.initialize();
  await Utils.log('Got measurement: 143');
  await sessionManager.logOut();
  await sessionManager.selectServer(demo.secondUrl);
  await Utils.log('At the other server');
  await reportError(new Error('Broken'), { isSilent: true });
  const asked = new ErrorReportingController();
  asked.setReportErrorDate(7);
  await asked.sendReport();

  const logs = demo.secondData.errorReports.map(({ applicationLog }) => String(applicationLog));
  expect(logs).toEqual(Array(2).fill(expect.stringContaining('At the other server')));
  expect(logs.join()).not.toContain('143');
});

test.each([
  [{}, 1000],
  [{ automatic: 200, 'automatic|Demo': -1 }, 200],
  [{ automatic: 200, 'automatic|Demo': 300, 'automatic|Demo|anna': 3 }, 3],
])('the operator sets how much of the log a report carries: %j', async (lengths, lineCount) => {
  phone.surroundings.remoteConfig.reportErrorLength = JSON.stringify(lengths);
  installPlatform(phone.restart());
  await ConfigHolder.initialize();
  await phone.logFile.append('line\n'.repeat(1200));
  await new ErrorReportingController('Stopped').sendReport({ isAutomatic: true });
  expect(String(demo.data.errorReports[0].applicationLog).split('\n')).toHaveLength(lineCount);
});

const start = new Date(2026, 4, 4, 12, 0, 0).getTime();
/** One line each second, every tenth of them the continuation of an entry. */
const logOf = (length: number) =>
  Array.from({ length }, (_, index) =>
    index % 10 === 5 ? `  at line ${index}` : `I ${Utils.logStamp(new Date(start + index * 1000))}: ${index}`,
  );

test.each([
  ['short, so all of it', 800, 0, 0],
  ['the last thousand lines reach back far enough', 5000, 4000 + 1900, 4000],
  ['further back, in steps of a hundred', 5000, 3850 + 1800, 3799],
  ['the error is older than the log', 5000, 0, 4000],
])('a log excerpt: %s', async (_, length, errorSecond, firstLine) => {
  const lines = logOf(length);
  async function* log() {
    for (let end = length; end > 0; end -= 700) yield lines.slice(Math.max(0, end - 700), end).join('\n');
  }
  const excerpt = await excerptSince(log(), new Date(start + errorSecond * 1000));
  expect(excerpt).toBe(lines.slice(firstLine).join('\n'));
});
