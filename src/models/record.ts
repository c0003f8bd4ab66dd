import { isValid, parseISO } from 'date-fns';

/**
 * What every record does: read itself from the server's JSON with checked types, write the server's keys,
 * make a changed copy, and compare by value. A record names its fields once and adds only what is its own:
 *
 *     export class InstancesModel extends record({ name: text, url: text, logo: optional(text) }) {}
 *     InstancesModel.fromJson(answer).copyWith({ logo: null })
 */
export interface Codec<T> {
  read(json: unknown): T;
  write(value: T): unknown;
  /** The server's key, where it differs from the field's name. */
  key?: string;
  /** An optional field may be left out when a record is made; it is null then, or the default. */
  isOptional?: boolean;
  default?: T;
  /** An absent value leaves its key out of the JSON instead of writing null. */
  isOmittedWhenNull?: boolean;
  /** The text form, which may end in the log, names the field without its value. */
  isSecret?: boolean;
}

interface OptionalCodec<T> extends Codec<T | null> {
  isOptional: true;
}
interface DefaultCodec<T> extends Codec<T> {
  isOptional: true;
}

const describe = (json: unknown) => (json === null ? 'null' : Array.isArray(json) ? 'a list' : typeof json);

function plain<T>(name: string, is: (json: unknown) => boolean): Codec<T> {
  const read = (json: unknown) => {
    if (!is(json)) throw new TypeError(`expected ${name}, got ${describe(json)}`);
    return json as T;
  };
  return { read, write: (value) => value };
}

export const text = plain<string>('a text', (json) => typeof json === 'string');
export const integer = plain<number>('an integer', Number.isInteger);
export const real = plain<number>('a number', (json) => typeof json === 'number');
export const flag = plain<boolean>('a truth value', (json) => typeof json === 'boolean');
/** A date or moment in ISO 8601, kept as it came. */
export const dateText = plain<string>(
  'a date',
  (json) => typeof json === 'string' && isValid(parseISO(json)),
);
/** Whatever the server sends, unread. */
export const anything = plain<unknown>('any value', () => true);

/** Absent and null read as null; null is written as null. */
export const optional = <T>(codec: Codec<T>): OptionalCodec<T> => ({
  ...codec,
  isOptional: true,
  read: (json) => (json === null || json === undefined ? null : codec.read(json)),
  write: (value) => (value === null ? null : codec.write(value)),
});

/** Like `optional`, but an absent value leaves its key out of what is written. */
export const omittable = <T>(codec: Codec<T>): OptionalCodec<T> => ({
  ...optional(codec),
  isOmittedWhenNull: true,
});

/** A field whose value is the default when the server leaves it out or sends null, and in a new record. */
export const withDefault = <T>(codec: Codec<T>, value: T): DefaultCodec<T> => ({
  ...codec,
  isOptional: true,
  default: value,
  read: (json) => (json === null || json === undefined ? value : codec.read(json)),
});

export const listOf = <T>(codec: Codec<T>): Codec<readonly T[]> => ({
  read: (json) => {
    if (!Array.isArray(json)) throw new TypeError(`expected a list, got ${describe(json)}`);
    return json.map((item) => codec.read(item));
  },
  write: (items) => items.map((item) => codec.write(item)),
});

/** An object used as a map: any keys, in the server's order, with values of one kind. */
export const mapOf = <T>(codec: Codec<T>): Codec<Readonly<Record<string, T>>> => {
  const convert = (json: object, value: (item: never) => unknown) =>
    Object.fromEntries(Object.entries(json).map(([key, item]) => [key, value(item as never)]));
  return {
    read(json) {
      if (typeof json !== 'object' || json === null || Array.isArray(json)) {
        throw new TypeError(`expected an object, got ${describe(json)}`);
      }
      return convert(json, codec.read) as Record<string, T>;
    },
    write: (map) => convert(map, codec.write),
  };
};

/** A record inside a record. The class is named in a function, since two records may name each other. */
export const nested = <T extends { toJson(): unknown }>(type: () => ReadableClass<T>): Codec<T> => ({
  read: (json) => (type() as unknown as { fromJson(json: unknown): T }).fromJson(json),
  write: (value) => value.toJson(),
});

/** A value that travels as JSON text inside the JSON. */
export const jsonText = <T>(codec: Codec<T>): Codec<T> => ({
  ...codec,
  read: (json) => codec.read(JSON.parse(text.read(json))),
  write: (value) => JSON.stringify(codec.write(value)),
});

/** One of an enumeration's values, as the server writes them. */
export const oneOf = <T extends string | number>(values: Record<string, T> | readonly T[]): Codec<T> => {
  const known = Object.values(values);
  return plain<T>(`one of ${known.join(', ')}`, (json) => known.includes(json as T));
};

/** A value that no log may show. */
export const secret = <C extends Codec<unknown>>(codec: C): C => ({ ...codec, isSecret: true });

/** A field that the server calls by another name. */
export const named = <C extends Codec<unknown>>(key: string, codec: C): C => ({ ...codec, key });

interface ReadableClass<T> {
  new (values: never): T;
  fromJson(this: never, json: unknown): unknown;
}

// biome-ignore lint/suspicious/noExplicitAny: a record may hold fields of every type.
type Fields = Record<string, Codec<any>>;
type ValueOf<C> = C extends Codec<infer T> ? T : never;
type OptionalKeys<F extends Fields> = {
  [K in keyof F]: F[K] extends { isOptional: true } ? K : never;
}[keyof F];

export type Values<F extends Fields> = { readonly [K in keyof F]: ValueOf<F[K]> };
export type Given<F extends Fields> = Omit<Values<F>, OptionalKeys<F>> &
  Partial<Pick<Values<F>, OptionalKeys<F>>>;

export interface RecordMethods<F extends Fields> {
  toJson(): Record<string, unknown>;
  copyWith(changes: Partial<Values<F>>): this;
  equals(other: unknown): boolean;
  toString(): string;
}

export interface RecordClass<F extends Fields> {
  new (values: Given<F>): Values<F> & RecordMethods<F>;
  fromJson<T>(this: new (values: Given<F>) => T, json: unknown): T;
}

export function record<F extends Fields>(fields: F): RecordClass<F> {
  const entries = Object.entries(fields);

  class Base {
    [field: string]: unknown;

    constructor(values: Record<string, unknown>) {
      for (const [name, codec] of entries) {
        this[name] = values[name] === undefined ? (codec.default ?? null) : values[name];
      }
    }

    static fromJson(json: unknown) {
      if (typeof json !== 'object' || json === null || Array.isArray(json)) {
        throw new TypeError(`${this.name}: expected an object, got ${describe(json)}`);
      }
      const values: Record<string, unknown> = {};
      for (const [name, codec] of entries) {
        const key = codec.key ?? name;
        try {
          values[name] = codec.read((json as Record<string, unknown>)[key]);
        } catch (cause) {
          const reason = cause instanceof Error ? cause.message : String(cause);
          throw new TypeError(`${this.name}.${key}: ${reason}`, { cause });
        }
      }
      return new this(values);
    }

    toJson() {
      const json: Record<string, unknown> = {};
      for (const [name, codec] of entries) {
        if (this[name] === null && codec.isOmittedWhenNull) continue;
        json[codec.key ?? name] = codec.write(this[name]);
      }
      return json;
    }

    /** What JSON.stringify calls. */
    toJSON() {
      return this.toJson();
    }

    copyWith(changes: Record<string, unknown>) {
      const type = this.constructor as new (values: Record<string, unknown>) => this;
      return new type({ ...this, ...changes });
    }

    equals(other: unknown) {
      return sameValue(this, other);
    }

    toString() {
      const shown = entries.map(([name, { isSecret }]) => `${name}: ${isSecret ? '***' : this[name]}`);
      return `${this.constructor.name}(${shown.join(', ')})`;
    }
  }
  return Base as unknown as RecordClass<F>;
}

/** Equality by value, for records, lists and plain maps. */
export function sameValue(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false;
  if (Object.getPrototypeOf(a) !== Object.getPrototypeOf(b)) return false;
  if (a instanceof Date) return a.getTime() === (b as Date).getTime();
  const keys = Object.keys(a);
  if (keys.length !== Object.keys(b).length) return false;
  const [one, other] = [a, b] as Record<string, unknown>[];
  return keys.every((key) => key in other && sameValue(one[key], other[key]));
}
