import { Customizations } from '@/core/customizations/customizations';

const [first, last] = [8, 22];

/** Where patients are followed on a map, nothing is collected at night. */
export function isCollectionTime(): boolean {
  const hour = new Date().getHours();
  return !Customizations.showPatientGeolocation || (hour >= first && hour <= last);
}
