import type { ReactNode } from 'react';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { installPlatform } from '@/platform/platform';
import { type TestPlatform, testPlatform } from '@/platform/testing/test_platform';
import { supportedLanguages } from '../localization/supported_languages';
import { translator } from '../localization/translator';
import { rootNavigator } from '../navigation/navigator';
import { NavigatorView } from '../navigation/navigator_view';
import type { DialogOptions } from '../navigation/route_entry';

const EmptyScreen = () => <main />;

/** A phone that shows an empty screen, with a dialog over it. */
export async function showDialog(dialog: ReactNode, options?: DialogOptions): Promise<TestPlatform> {
  const phone = testPlatform();
  installPlatform(phone);
  await translator.init(supportedLanguages.en);
  rootNavigator.start(async () => ({ Screen: EmptyScreen }), '/splash_screen');
  // What an earlier test has closed was taken down before it had left.
  for (const entry of rootNavigator.leaving) rootNavigator.forget(entry);
  await render(<NavigatorView />);
  void rootNavigator.showDialog(() => dialog, options);
  return phone;
}
