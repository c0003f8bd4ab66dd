/** The order in which the languages are offered; the first one serves whoever speaks none of them. */
export const supportedLanguages = {
  en: { language: 'en', country: 'US' },
  pt: { language: 'pt', country: 'PT' },
  it: { language: 'it', country: 'IT' },
  nl: { language: 'nl', country: 'NL' },
} as const;

export type LanguageCode = keyof typeof supportedLanguages;
export type Locale = (typeof supportedLanguages)[LanguageCode];

export const SupportedLanguages = {
  stringToLocale(code: string | null | undefined): Locale {
    if (code === 'pt-PT') return supportedLanguages.pt;
    return supportedLanguages[code as LanguageCode] ?? supportedLanguages.en;
  },
};
