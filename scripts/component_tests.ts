import { playwright } from '@vitest/browser-playwright';
import { chromiumPath } from './chromium.ts';

/** Components are tested in a real Chromium, at the size of a small phone. */
export const componentTests = () => ({
  enabled: true,
  headless: true,
  screenshotFailures: false,
  viewport: { width: 360, height: 800 },
  instances: [{ browser: 'chromium' as const }],
  provider: playwright({ launchOptions: { executablePath: chromiumPath() } }),
});
