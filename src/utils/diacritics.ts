const accented = 'ÀÁÂÃÄÅàáâãäåÒÓÔÕÕÖØòóôõöøÈÉÊËèéêëðÇçÐÌÍÎÏìíîïÙÚÛÜùúûüÑñŠšŸÿýŽž';
const plain = 'AAAAAAaaaaaaOOOOOOOooooooEEEEeeeeeCcDIIIIiiiiUUUUuuuuNnSsYyyZz';

const plainLetters = new Map([...accented].map((letter, position) => [letter, plain[position]]));

/** Searches compare texts in this form. */
export const removeDiacritics = (text: string) =>
  text.replace(/[À-ž]/g, (letter) => plainLetters.get(letter) ?? letter);

const comparable = (text: string | null) =>
  removeDiacritics(text ?? '')
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .trim();

/**
 * Searches on the phone ignore accents, capitals and the blank that keyboards add after a word; an empty term is found
 * everywhere.
 */
export const isFound = (term: string, text: string | null) => comparable(text).includes(comparable(term));
