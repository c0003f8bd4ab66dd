import * as Utils from '@/utils/utils';

/** What sorts the items of a catalogue: questionnaires have a category, help videos a group. */
type Theme = 'category' | 'group';

type Themed<Key extends Theme> = { readonly title: string | null } & Readonly<Record<Key, string | null>>;

/** Each theme once, in the order of the catalogue. */
export const themesOf = <Key extends Theme>(items: readonly Themed<Key>[], key: Key): readonly string[] => [
  ...new Set(items.flatMap((item) => item[key] ?? [])),
];

/** Without a theme all of them count. */
export const filterCatalogue = <Key extends Theme, Item extends Themed<Key>>(
  items: readonly Item[],
  key: Key,
  term: string,
  themes: readonly string[],
) =>
  items.filter((item) => {
    const theme: string | null = item[key];
    return (
      Utils.isFound(term, item.title) && (themes.length === 0 || (theme !== null && themes.includes(theme)))
    );
  });
