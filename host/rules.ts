/** Throws what is wrong with a value. The name says where that stands. */
export type Rule = (value: unknown, name: string) => void;
type Rules<T> = Record<keyof T, Rule>;

const isText = (value: unknown): value is string => typeof value === 'string';
export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const mustBe =
  (expected: string, fits: (value: unknown) => boolean): Rule =>
  (value, name) => {
    if (fits(value)) return;
    throw new Error(`${name} must be ${expected}${isText(value) ? `, not "${value}"` : ''}`);
  };

/** A text of a certain form. */
export const like = (expected: string, fits: (text: string) => boolean) =>
  mustBe(expected, (value) => isText(value) && fits(value));

export const listOf =
  (rule: Rule, least = 0): Rule =>
  (value, name) => {
    if (!Array.isArray(value)) throw new Error(`${name} must be a list`);
    if (value.length < least) throw new Error(`${name} must not be empty`);
    for (const [index, entry] of value.entries()) rule(entry, `entry ${index + 1} of ${name}`);
  };

export const optional =
  (rule: Rule): Rule =>
  (value, name) =>
    value == null || rule(value, name);

/** An object that has these keys, and may have others. */
export const having =
  (rules: Record<string, Rule>): Rule =>
  (value, name) => {
    if (!isObject(value)) throw new Error(`${name} must be an object`);
    for (const [key, rule] of Object.entries(rules)) rule(value[key], `"${key}" in ${name}`);
  };

/** An object that can have these keys, and no others: one that is mistyped would have no effect. */
export const choosingFrom =
  <T>(rules: Rules<T>): Rule =>
  (value, name) => {
    if (!isObject(value)) throw new Error(`${name} must be an object`);
    for (const key of Object.keys(value)) {
      if (Object.hasOwn(rules, key)) rules[key as keyof T](value[key], `"${key}" in ${name}`);
      else throw new Error(`"${key}" in ${name} is unknown; there can be ${Object.keys(rules).join(', ')}`);
    }
  };

export const text = mustBe('a text', isText);
export const filledText = like("a text that isn't empty", (value) => value.trim() !== '');
