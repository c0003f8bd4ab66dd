import { BinaryReader, BinaryWriter, WireType } from '@bufbuild/protobuf/wire';

/**
 * The messages of a fitness band are tables that this codec reads and writes as protocol buffers:
 *
 *     const Battery = message('Battery', { level: [1, uint32], lastCharge: [3, LastCharge] });
 *     Battery.writeToBuffer({ level: 0 });
 *     Battery.fromBuffer(bytes).lastCharge.timestampSeconds;
 *
 * A field that is given is written, even a zero. One that was not sent reads as zero, as empty, or as a message
 * of such fields. A type in brackets stands for a list: `[1, [Alarm]]`.
 */
interface ValueType<Value, Given = Value> {
  readonly wireType: WireType;
  /** What a field reads as that was not sent. */
  readonly absent: Value;
  /** A message that comes in several parts adds to the earlier one. */
  read(reader: BinaryReader, earlier?: Value): Value;
  write(writer: BinaryWriter, value: Given): unknown;
}

const { Varint, Bit64, Bit32, LengthDelimited } = WireType;

const scalar = <Value>(
  name: 'uint32' | 'sint32' | 'bool' | 'float' | 'double' | 'string' | 'bytes',
  wireType: WireType,
  absent: Value,
): ValueType<Value> => ({
  wireType,
  absent,
  read: (reader) => reader[name]() as Value,
  write: (writer, value) => writer[name](value as never),
});

export const uint32 = scalar<number>('uint32', Varint, 0);
export const sint32 = scalar<number>('sint32', Varint, 0);
export const bool = scalar<boolean>('bool', Varint, false);
export const float = scalar<number>('float', Bit32, 0);
export const double = scalar<number>('double', Bit64, 0);
export const string = scalar<string>('string', LengthDelimited, '');
export const bytes = scalar<Uint8Array>('bytes', LengthDelimited, new Uint8Array());

// biome-ignore lint/suspicious/noExplicitAny: a message may hold fields of every type.
type AnyType = ValueType<any, any>;
type Fields = Record<string, readonly [no: number, type: AnyType | readonly [AnyType]]>;

type ReadAs<Type> = Type extends readonly [AnyType]
  ? readonly ReadAs<Type[0]>[]
  : Type extends AnyType
    ? ReturnType<Type['read']>
    : never;
type GivenAs<Type> = Type extends readonly [AnyType]
  ? readonly GivenAs<Type[0]>[]
  : Type extends AnyType
    ? Parameters<Type['write']>[1]
    : never;
type Values<F extends Fields> = { readonly [Name in keyof F]: ReadAs<F[Name][1]> };
type Given<F extends Fields> = { readonly [Name in keyof F]?: GivenAs<F[Name][1]> };

export interface MessageType<F extends Fields> extends ValueType<Values<F>, Given<F>> {
  readonly fields: F;
  writeToBuffer(values: Given<F>): Uint8Array;
  /** Fails on bytes that are no message. */
  fromBuffer(bytes: Uint8Array): Values<F>;
}

/** Fields that the message does not know: they are written again as they came. */
const unknownFields = Symbol('unknown fields');

interface UnknownField {
  no: number;
  wireType: WireType;
  bytes: Uint8Array;
}

type Message = Record<string, unknown> & { [unknownFields]?: readonly UnknownField[] };

export function message<const F extends Fields>(name: string, fields: F): MessageType<F> {
  const table = Object.entries(fields).map(([field, [no, type]]) => {
    const isList = Array.isArray(type);
    return { field, no, isList, type: (isList ? type[0] : type) as AnyType };
  });
  const byNumber = new Map(table.map((entry) => [entry.no, entry]));
  const absent = Object.fromEntries(
    table.map(({ field, isList, type }) => [field, isList ? [] : type.absent]),
  ) as Values<F>;

  function read(reader: BinaryReader, earlier?: Message): Values<F> {
    const values: Message = Object.assign(Object.create(absent), earlier);
    const unknown = [...(earlier?.[unknownFields] ?? [])];
    while (reader.pos < reader.len) {
      const [no, wireType] = reader.tag();
      const entry = byNumber.get(no);
      const isPacked = entry?.isList && wireType === LengthDelimited && entry.type.wireType !== wireType;
      if (!entry || (entry.type.wireType !== wireType && !isPacked)) {
        unknown.push({ no, wireType, bytes: reader.skip(wireType, no) });
        continue;
      }
      const { field, isList, type } = entry;
      const present = Object.hasOwn(values, field) ? values[field] : undefined;
      const more = () => (isPacked ? unpack(reader, type) : [type.read(reader)]);
      values[field] = isList ? [...((present as unknown[]) ?? []), ...more()] : type.read(reader, present);
    }
    if (unknown.length > 0) values[unknownFields] = unknown;
    return values as Values<F>;
  }

  function write(writer: BinaryWriter, values: Message) {
    for (const { field, no, isList, type } of table) {
      if (!Object.hasOwn(values, field) || values[field] === undefined) continue;
      for (const value of isList ? (values[field] as unknown[]) : [values[field]]) {
        try {
          type.write(writer.tag(no, type.wireType), value);
        } catch (error) {
          throw new TypeError(`xiaomi.${name} can't hold this ${field}`, { cause: error });
        }
      }
    }
    for (const { no, wireType, bytes } of values[unknownFields] ?? []) writer.tag(no, wireType).raw(bytes);
    return writer;
  }

  return {
    fields,
    wireType: LengthDelimited,
    absent,
    read: (reader, earlier) => read(new BinaryReader(reader.bytes()), earlier),
    write: (writer, values) => write(writer.fork(), values).join(),
    writeToBuffer: (values) => write(new BinaryWriter(), values).finish(),
    fromBuffer: (buffer) => read(new BinaryReader(buffer)),
  };
}

/** Numbers may come as one value after another in a single field. */
function unpack<Value>(packed: BinaryReader, type: ValueType<Value>): Value[] {
  const reader = new BinaryReader(packed.bytes());
  const values: Value[] = [];
  while (reader.pos < reader.len) values.push(type.read(reader));
  return values;
}
