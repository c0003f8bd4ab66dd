import type english from '@assets/lang/en.json';

type Keys<Tree> = {
  [Part in keyof Tree & string]: Tree[Part] extends string ? Part : `${Part}.${Keys<Tree[Part]>}`;
}[keyof Tree & string];

/** The dotted key of a text. A key composed at run time is typed from the union of its parts. */
export type TextKey = Keys<typeof english>;

type Counted<Key> = Key extends `${infer Name}.one`
  ? `${Name}.other` extends TextKey
    ? Name
    : never
  : never;

/** The key of a text that has one form for 1, and another for other numbers. */
export type CountedKey = Counted<TextKey>;
