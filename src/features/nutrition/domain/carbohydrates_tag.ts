import type { AppLocalizations } from '@/core/localization/app_localizations';
import type { ImageAsset } from '@/resources/image_assets';

const names = ['breakfast', 'morningSnack', 'lunch', 'afternoonSnack', 'dinner', 'eveningSnack'] as const;

/** Which meal of the day it was. */
export type CarbohydratesTag = (typeof names)[number];

export const CarbohydratesTag = {
  values: names,
  icon: 'assets/images/add-food.svg' satisfies ImageAsset as ImageAsset,

  label: (tag: CarbohydratesTag, texts: AppLocalizations) => texts.text(`nutrition.tags.${tag}`),

  /** The tag that is called so in the language in use. */
  fromString: (label: string | null, texts: AppLocalizations): CarbohydratesTag | null =>
    names.find((tag) => CarbohydratesTag.label(tag, texts) === label) ?? null,
};
