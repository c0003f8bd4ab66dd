import { StringExtension } from '@/core/extensions/string_extension';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import { AppConstants } from '@/resources/app_constants';
import type { ActivityType } from '../data/activity_type.enum';

/** Rare kinds have only their English name: "Indoor skating". */
export function activityTypeName(type: ActivityType, texts: AppLocalizations) {
  const known = AppConstants.supportedActivityTypes.find((name) => name === type);
  if (known) return texts.text(`activityTypes.${known}`);
  return StringExtension.capitalized(type.toLowerCase().replaceAll('_', ' '));
}
