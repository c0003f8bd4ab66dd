import { Customizations } from '../customizations/customizations';

const [first, last] = [8, 22];

export function isDaytime(): boolean {
  const hour = new Date().getHours();
  return hour >= first && hour <= last;
}

/** Where patients are followed on a map, the background service collects nothing at night. */
export const isCollectionTime = () => !Customizations.showPatientGeolocation || isDaytime();
