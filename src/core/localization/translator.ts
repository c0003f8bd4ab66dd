/*
 * Loads the text file of one language at a time and answers its texts by dotted key.
 * setNewLanguage swaps the tree and the cache and then raises loads, which tells listeners to ask
 * again; text tries the cache before find walks the tree.
 */
import { CurrentStream } from '@/utils/event_stream';
import type { LanguageCode, Locale } from './supported_languages';
import type { TextKey } from './text_key';

interface TextTree {
  [part: string]: string | TextTree;
}

export type TextVariables = Record<string, unknown>;

/**
 * Each file is imported only when its function is called.
 */
const textFiles: Record<LanguageCode, () => Promise<{ default: TextTree }>> = {
  en: () => import('@assets/lang/en.json'),
  pt: () => import('@assets/lang/pt.json'),
  it: () => import('@assets/lang/it.json'),
  nl: () => import('@assets/lang/nl.json'),
};

/** Looks texts up in the file of one language. */
export class Translator {
  locale: Locale | undefined;
  private texts: TextTree | undefined;
  private cache = new Map<string, string>();
  /** Counts the text files loaded so far. */
  readonly loads = new CurrentStream(0);

  get isLoaded() {
    return this.texts !== undefined;
  }

  get currentLanguage(): string {
    return this.locale?.language ?? '';
  }

  get currentCountry(): string {
    return this.locale?.country ?? '';
  }

  /** Loads the first language; later calls change nothing. */
  async init(locale: Locale) {
    if (!this.locale) await this.setNewLanguage(locale);
  }

  async setNewLanguage(locale: Locale) {
    this.locale = locale;
    const { default: texts } = await textFiles[locale.language]();
    this.texts = texts;
    // Keys are the same in all languages, so cached texts of the earlier one must go before loads
    // announces the new one.
    this.cache = new Map();
    this.loads.add(this.loads.value + 1);
  }

  /** Placeholders are plain parts of the text that it and its caller agree on. */
  text(key: TextKey, variablesToBeReplaced: TextVariables = {}): string {
    let text = this.cache.get(key) ?? this.find(key);
    for (const [placeholder, value] of Object.entries(variablesToBeReplaced)) {
      if (typeof value === 'string' || typeof value === 'number') {
        // A function gives the replacement, so that "$&" in a value is inserted as it stands.
        text = text.replaceAll(placeholder, () => String(value));
      }
    }
    return text;
  }

  private find(key: string): string {
    let found: string | TextTree | undefined = this.texts;
    for (const part of key.split('.')) {
      // Only own properties count, so a part such as "constructor" finds nothing inherited.
      found = typeof found === 'object' && Object.hasOwn(found, part) ? found[part] : undefined;
    }
    // A missing key, a key that names a whole branch and a lookup before the first load all end
    // here, without an exception.
    if (typeof found !== 'string') return `** ${key} not found`;
    this.cache.set(key, found);
    return found;
  }
}

export const translator = new Translator();
