import * as Utils from '@/utils/utils';

const comparable = (text: string | null) => Utils.removeDiacritics(text ?? '').toLowerCase();

/** Searches on the phone ignore accents and capitals; an empty term is found everywhere. */
export const isFound = (term: string, text: string | null) => comparable(text).includes(comparable(term));
