import * as Utils from '@/utils/utils';

const plain = (text: string | null) => Utils.removeDiacritics(text ?? '').toLowerCase();

/** What holds the term in its name, whatever the accents and capitals. */
export const searchByName = <T>(items: readonly T[], term: string, nameOf: (item: T) => string | null) =>
  items.filter((item) => plain(nameOf(item)).includes(plain(term)));
