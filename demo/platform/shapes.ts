/** Reads a value from the wire as what it has to be, or throws a `Misfit` that says what is wrong with it. */
export type Shape<T> = (value: unknown) => T;

export type Shapes<V> = { [K in keyof V]: Shape<V[K]> };

/** Says which field is wrong and how, but never repeats its value: it may be a secret. */
export class Misfit extends Error {
  constructor(
    readonly problem: string,
    readonly at = '',
  ) {
    super(at ? `"${at}" ${problem}` : problem);
  }
}

const shape =
  <T>(what: string, fits: (value: unknown) => boolean): Shape<T> =>
  (value) => {
    if (value === undefined) throw new Misfit('is missing');
    if (!fits(value)) throw new Misfit(`is not ${what}`);
    return value as T;
  };

function readAt<T>(key: string, read: Shape<T>, value: unknown): T {
  try {
    return read(value);
  } catch (error) {
    if (!(error instanceof Misfit)) throw error;
    const rest = error.at && !error.at.startsWith('[') ? `.${error.at}` : error.at;
    throw new Misfit(error.problem, key + rest);
  }
}

export const text = shape<string>('a text', (value) => typeof value === 'string');
export const integer = shape<number>('an integer', Number.isSafeInteger);
export const bool = shape<boolean>('true or false', (value) => typeof value === 'boolean');

export const oneOf = <const T extends string>(...texts: T[]) =>
  shape<T>(`one of ${texts.map((each) => `"${each}"`).join(', ')}`, (value) => texts.includes(value as T));

/** A text of a fixed form; `what` names the form for the one who reads the refusal. */
export const like = (pattern: RegExp, what: string) =>
  shape<string>(what, (value) => typeof value === 'string' && pattern.test(value));

export const day = shape<string>(
  'a day (yyyy-MM-dd)',
  (value) =>
    typeof value === 'string' &&
    /^\d{4}-\d\d-\d\d$/.test(value) &&
    !Number.isNaN(Date.parse(`${value}T00:00Z`)),
);

export const optional =
  <T>(read: Shape<T>): Shape<T | undefined> =>
  (value) =>
    value === undefined ? undefined : read(value);

export const nullable =
  <T>(read: Shape<T>): Shape<T | null> =>
  (value) =>
    value === null ? null : read(value);

export const list =
  <T>(read: Shape<T>): Shape<T[]> =>
  (value) =>
    shape<unknown[]>('a list', Array.isArray)(value).map((item, index) => readAt(`[${index}]`, read, item));

/** An object with exactly these keys; optional ones that are missing stay missing. */
export const object =
  <V extends object>(shapes: Shapes<V>): Shape<V> =>
  (value) => {
    const isObject = (it: unknown) => typeof it === 'object' && it !== null && !Array.isArray(it);
    const given = shape<Record<string, unknown>>('an object', isObject)(value);
    const unknown = Object.keys(given).find((key) => !Object.hasOwn(shapes, key));
    if (unknown !== undefined) throw new Misfit('is not expected here', unknown);
    const entries = Object.entries<Shape<unknown>>(shapes)
      .map(([key, read]) => [key, readAt(key, read, given[key])])
      .filter(([, read]) => read !== undefined);
    return Object.fromEntries(entries) as V;
  };

// In forms and queries everything is text.

export const digits: Shape<number> = (value) => Number(like(/^-?\d{1,15}$/, 'an integer in digits')(value));
export const flag: Shape<boolean> = (value) => oneOf('true', 'false')(value) === 'true';

/** A text that holds JSON. */
export const json =
  <T>(read: Shape<T>): Shape<T> =>
  (value) => {
    const written = text(value);
    let parsed: unknown;
    try {
      parsed = JSON.parse(written);
    } catch {
      throw new Misfit('holds no JSON');
    }
    return read(parsed);
  };

/** Several values as one text: "[3,7]". */
export const inBrackets = (value: unknown) => {
  const written = like(/^\[[^[\]\s"]*\]$/, 'a list in square brackets')(value).slice(1, -1);
  return written === '' ? [] : written.split(',');
};
export const ids = (value: unknown) => inBrackets(value).map(digits);
