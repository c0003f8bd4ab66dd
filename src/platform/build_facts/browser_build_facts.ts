import type { BuildFacts } from './build_facts';

export const browserBuildFacts: BuildFacts = {
  getFlavor: async () => import.meta.env.VITE_FLAVOR ?? 'prod',
  getVersion: async () => import.meta.env.APP_VERSION,
  getBuildNumber: async () => import.meta.env.VITE_BUILD_NUMBER ?? '1',
  getPackageName: async () => import.meta.env.APP_NAME,
  getTimeZone: async () => Intl.DateTimeFormat().resolvedOptions().timeZone,
  getDeviceInformation: readDeviceInformation,
  getLanguages: () => navigator.languages,
};

interface UserAgentData {
  brands: { brand: string; version: string }[];
  platform: string;
  getHighEntropyValues(
    hints: string[],
  ): Promise<{ model: string; platformVersion: string; architecture: string }>;
}

/** What the browser tells of the device, under the names that phones use. A desktop has no Android release. */
async function readDeviceInformation(): Promise<Record<string, unknown>> {
  const { userAgentData } = navigator as unknown as { userAgentData: UserAgentData };
  const { brands, platform } = userAgentData;
  const details = await userAgentData.getHighEntropyValues(['model', 'platformVersion', 'architecture']);
  // One of the brands is a decoy that keeps sites from relying on the list.
  const browser = brands.find(({ brand }) => !/not.*brand/i.test(brand)) ?? brands[0];
  return {
    ...(platform === 'Android' && { 'version.release': details.platformVersion }),
    brand: browser.brand,
    manufacturer: browser.brand,
    model: details.model || platform,
    product: `${browser.brand} ${browser.version}`,
    hardware: details.architecture,
    isPhysicalDevice: true,
  };
}
