import { isValid, parseISO } from 'date-fns';

export const StringExtension = {
  /** Reads an ISO 8601 date; one without a time zone is local. */
  toLocalDate(text: string) {
    const date = parseISO(text);
    if (!isValid(date)) throw new RangeError(`"${text}" is not a date`);
    return date;
  },

  /** For a word of a sentence that stands alone. */
  capitalized: (text: string) => text.slice(0, 1).toUpperCase() + text.slice(1),

  toBoolean: (text: string) => !['0', 'false', ''].includes(text),
};

export const StringNullableExtension = {
  hasValue: (text: string | null | undefined): text is string => Boolean(text),

  /** Null for what is no date. */
  toDateOrNull(text: string | null) {
    const date = parseISO(text ?? '');
    return isValid(date) ? date : null;
  },
};
