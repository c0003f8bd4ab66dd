type Enumeration<Codes> = Codes & { fromString(code: string): Codes[keyof Codes] | null };

/**
 * Members that each stand for a code of the server's, and the way back from a code:
 *
 *     export const Meal = enumeration({ lunch: 'LU', dinner: 'DI' });
 *     export type Meal = MemberOf<typeof Meal>;
 */
export function enumeration<const Codes extends Record<string, string>>(codes: Codes): Enumeration<Codes> {
  const members = Object.values(codes) as Codes[keyof Codes][];
  const fromString = (code: string) => members.find((member) => member === code) ?? null;
  // Not enumerable, so that the members can be listed.
  return Object.defineProperty({ ...codes }, 'fromString', { value: fromString }) as Enumeration<Codes>;
}

export type MemberOf<E extends { fromString(code: string): unknown }> = NonNullable<
  ReturnType<E['fromString']>
>;
