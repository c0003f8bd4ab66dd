import { expect, test } from 'vitest';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { sessionManager } from '@/core/session/session_manager';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { ReleaseNotesController } from './release_notes.controller';

test.each([
  ['a first start has nothing to tell, and begins to count', '', '1.0.0', false, '1.0.0'],
  ['an update with notes counts once they are read', '0.9.0', '1.0.0', true, '0.9.0'],
  ['a test version comes before the real one', '1.0.0-beta', '1.0.0', true, '1.0.0-beta'],
  ['nothing is new in the same version', '1.0.0', '1.0.0', false, '1.0.0'],
  ['an update without notes passes silently', '1.0.0', '99.0.0', false, '99.0.0'],
  ['an older version tells nothing', '99.0.0', '1.0.0', false, '99.0.0'],
])('%s', async (_, lastVersion, version, isShown, countsAsSeen) => {
  installPlatform(testPlatform({ version }));
  await ConfigHolder.initialize();
  await sessionManager.setLastAppVersion(lastVersion);
  expect(await new ReleaseNotesController().checkAppVersion('nl')).toBe(isShown);
  expect(sessionManager.lastAppVersionUsed).toBe(countsAsSeen);
});
