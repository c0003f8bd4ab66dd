import type { AppLocalizations } from '@/core/localization/app_localizations';

const options = [
  'now',
  'thirtyMinutes',
  'oneHour',
  'twoHours',
  'fourHours',
  'eightHours',
  'oneDay',
  'twoDays',
] as const;

/** How long ago a problem may have happened. */
export const getOptionTimeList = (localizations: AppLocalizations) =>
  options.map((option) => localizations.text(`time.${option}`));
