/**
 * Every picture of the application: from an icon set, or "own" for a drawing that stands in assets/images.
 * The build puts them into one file; see `AppImage`.
 */
export const imageAssets = {
  'assets/images/add.svg': 'lucide:plus',
  'assets/images/check.svg': 'lucide:check',
  'assets/images/close.svg': 'lucide:x',
  'assets/images/delete.svg': 'lucide:trash-2',
  'assets/images/left-arrow.svg': 'lucide:arrow-left',
  'assets/images/right-arrow.svg': 'lucide:chevron-right',
  'assets/images/settings.svg': 'lucide:settings',
} as const;

export type ImageAsset = keyof typeof imageAssets;
