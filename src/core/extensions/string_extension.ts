import { isValid, parseISO } from 'date-fns';

export const StringExtension = {
  /** Reads an ISO 8601 date; one without a time zone is local. */
  toLocalDate(text: string) {
    const date = parseISO(text);
    if (!isValid(date)) throw new RangeError(`"${text}" is not a date`);
    return date;
  },

  toBoolean: (text: string) => !['0', 'false', ''].includes(text),
};

export const StringNullableExtension = {
  hasValue: (text: string | null | undefined): text is string => Boolean(text),
};
