import { ChangeNotifier } from '../domain/change_notifier';
import type { CountedKey, TextKey } from './text_key';
import { type TextVariables, translator } from './translator';

/** Hands the texts of the current language to the screens, which draw again when a language has loaded. */
export class AppLocalizations extends ChangeNotifier {
  constructor(private readonly source = translator) {
    super();
    source.loads.listen(() => this.notifyListeners());
  }

  text(key: TextKey): string {
    return this.source.text(key);
  }

  textWithVariables(key: TextKey, variables: TextVariables): string {
    return this.source.text(key, variables);
  }

  /** What stands beside this number: "crítico" beside 1, "críticos" beside 2. */
  counted(key: CountedKey, count: number, variables: TextVariables = {}): string {
    const { language, country } = this.locale;
    const form = new Intl.PluralRules(`${language}-${country}`).select(count);
    // Portuguese and Italian have a third form, for whole millions.
    return this.textWithVariables(`${key}.${form === 'one' ? 'one' : 'other'}`, variables);
  }

  get currentLanguage() {
    return this.source.currentLanguage;
  }

  get currentCountry() {
    return this.source.currentCountry;
  }

  get locale() {
    if (!this.source.locale) throw new Error('No language is loaded yet');
    return this.source.locale;
  }
}

export const appLocalizations = new AppLocalizations();
