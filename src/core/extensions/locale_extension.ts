/**
 * Tells locales apart by exact codes; one without a country never matches.
 */
interface AnyLocale {
  readonly language: string;
  readonly country?: string;
}

export const LocaleExtension = {
  /** The Portuguese of Portugal. */
  isPortuguese: ({ language, country }: AnyLocale) => language === 'pt' && country === 'PT',
};
