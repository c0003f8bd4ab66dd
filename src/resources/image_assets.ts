/**
 * Every picture of the application: from an icon set, or "own" for a drawing that stands in assets/images.
 * The build puts them into one file; see `AppImage`.
 */
export const imageAssets = {
  'assets/images/add.svg': 'lucide:plus',
  'assets/images/blood-pressure.svg': 'healthicons:blood-pressure-monitor-outline',
  'assets/images/bmi.svg': 'healthicons:body-mass-index-outline',
  'assets/images/calendar.svg': 'lucide:calendar',
  'assets/images/calories.svg': 'lucide:flame',
  'assets/images/cetonas.svg': 'lucide:test-tube',
  'assets/images/check.svg': 'lucide:check',
  'assets/images/close.svg': 'lucide:x',
  'assets/images/delete.svg': 'lucide:trash-2',
  'assets/images/ecg.svg': 'lucide:activity',
  'assets/images/eye-off.svg': 'lucide:eye-off',
  'assets/images/eye.svg': 'lucide:eye',
  'assets/images/fat-ratio.svg': 'healthicons:body-outline',
  'assets/images/glucose.svg': 'healthicons:diabetes-measure-outline',
  'assets/images/heart-rate.svg': 'lucide:heart-pulse',
  'assets/images/hemoglobina.svg': 'lucide:droplet',
  'assets/images/insulina.svg': 'lucide:syringe',
  'assets/images/left-arrow.svg': 'lucide:arrow-left',
  'assets/images/measures2.svg': 'lucide:gauge',
  'assets/images/muscle-ratio.svg': 'lucide:biceps-flexed',
  'assets/images/nt-probnp.svg': 'healthicons:heart-organ-outline',
  'assets/images/respiratory-rate.svg': 'healthicons:lungs-outline',
  'assets/images/right-arrow.svg': 'lucide:chevron-right',
  'assets/images/search.svg': 'lucide:search',
  'assets/images/settings.svg': 'lucide:settings',
  'assets/images/sleep.svg': 'lucide:moon',
  'assets/images/spo2.svg': 'healthicons:pulse-oximeter-alt-outline',
  'assets/images/steps.svg': 'lucide:footprints',
  'assets/images/temperature.svg': 'lucide:thermometer',
  'assets/images/water-ratio.svg': 'lucide:droplets',
  'assets/images/weight.svg': 'healthicons:weight-outline',
} as const;

export type ImageAsset = keyof typeof imageAssets;
