import type { Screen } from './screen';

/** Only phones turn their screen for a page, and only for an installed one or one in full screen. */
const lockOrientation = async (direction: 'portrait-primary' | 'landscape' | 'any') => {
  const orientation = screen.orientation as ScreenOrientation & { lock(direction: string): Promise<void> };
  await orientation.lock(direction).catch((refusal: Error) => console.debug(refusal.message));
};

const pages = ['http:', 'https:'];
const otherApplications = ['mailto:', 'tel:', 'sms:', 'geo:'];

export const browserScreen: Screen = {
  lockPortrait: () => lockOrientation('portrait-primary'),
  lockLandscape: () => lockOrientation('landscape'),
  unlockOrientation: () => lockOrientation('any'),

  async keepOn() {
    let lock: WakeLockSentinel | undefined;
    // The browser drops the lock whenever the page is hidden.
    const renew = async () => {
      if (!document.hidden) lock = await navigator.wakeLock.request('screen');
    };
    const onVisible = () => void renew().catch(console.warn);
    await renew();
    document.addEventListener('visibilitychange', onVisible);
    return () => {
      document.removeEventListener('visibilitychange', onVisible);
      lock?.release().catch(console.warn);
    };
  },

  /** A browser closes only the windows of installed applications and those that a page has opened. */
  closeApplication: async () => close(),

  async openUrl(url) {
    if (!URL.canParse(url)) return false;
    const { protocol, href } = new URL(url);
    if (otherApplications.includes(protocol)) {
      location.href = href;
      return true;
    }
    if (!pages.includes(protocol)) return false;
    const page = open('', '_blank');
    if (!page) return false;
    // The page that opens can't reach back into the application.
    page.opener = null;
    page.location = href;
    return true;
  },
};
