const accented = 'ÀÁÂÃÄÅàáâãäåÒÓÔÕÕÖØòóôõöøÈÉÊËèéêëðÇçÐÌÍÎÏìíîïÙÚÛÜùúûüÑñŠšŸÿýŽž';
const plain = 'AAAAAAaaaaaaOOOOOOOooooooEEEEeeeeeCcDIIIIiiiiUUUUuuuuNnSsYyyZz';

const plainLetters = new Map([...accented].map((letter, position) => [letter, plain[position]]));

/** Searches compare texts in this form. */
export const removeDiacritics = (text: string) =>
  text.replace(/[À-ž]/g, (letter) => plainLetters.get(letter) ?? letter);
