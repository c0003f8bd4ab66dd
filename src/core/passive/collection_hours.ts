import { Customizations } from '../customizations/customizations';

const [first, last] = [8, 22];

/** Where patients are followed on a map, the background service collects nothing at night. */
export function isCollectionTime(): boolean {
  const hour = new Date().getHours();
  return !Customizations.showPatientGeolocation || (hour >= first && hour <= last);
}
