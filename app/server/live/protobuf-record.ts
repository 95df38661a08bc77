import { BinaryReader, WireType } from '@bufbuild/protobuf/wire';

/** How a field is read; the value so far comes in, so that a repeated field can grow. */
interface Field<Value> {
  wire: WireType;
  /** undefined: the field carries only its default, or a message with nothing wanted in it: absent. */
  read(reader: BinaryReader, before: Value | undefined): Value | undefined;
}

/** The wanted fields of a message, by name: field number and kind. All others are skipped unread. */
type Fields<Message> = {
  [Name in keyof Message]?: readonly [number, Field<Required<Message>[Name]>];
};

interface MessageField<Message> extends Field<Message> {
  decode(bytes: Uint8Array): Message;
}

const varint = <Value>(read: (reader: BinaryReader) => Value | undefined): Field<Value> => ({
  wire: WireType.Varint,
  read,
});

export const text: Field<string> = {
  wire: WireType.LengthDelimited,
  read: reader => reader.string() || undefined,
};
export const bytes: Field<Uint8Array> = {
  wire: WireType.LengthDelimited,
  read: reader => reader.bytes(),
};
export const flag = varint(reader => reader.bool() || undefined);
export const int32 = varint(reader => reader.int32() || undefined);
export const int64 = varint(reader => Number(reader.int64()) || undefined);
/** A 64-bit id as decimal text. */
export const id = varint(reader => {
  const value = String(reader.uint64());
  return value === '0' ? undefined : value;
});

export function list<Item>(item: Field<Item>): Field<Item[]> {
  return {
    wire: item.wire,
    read(reader, items = []) {
      const value = item.read(reader, undefined);
      if (value !== undefined) items.push(value);
      return items;
    },
  };
}

interface MessageOptions {
  /** Numbers in fields that nobody knows yet are kept too, each under its field number. */
  keepNumbers?: boolean;
}

export function message<Message extends object>(
  fields: Fields<Message>,
  { keepNumbers = false }: MessageOptions = {},
): MessageField<Message> {
  const byNumber: ({ name: keyof Message; field: Field<unknown> } | undefined)[] = [];
  for (const name of Object.keys(fields) as (keyof Message)[]) {
    const [number, field] = fields[name]!;
    byNumber[number] = { name, field: field as Field<unknown> };
  }
  const unknownNumber = (number: number, wire: WireType) =>
    keepNumbers && wire === WireType.Varint
      ? { name: String(number) as keyof Message, field: id }
      : undefined;

  function readUntil(end: number, reader: BinaryReader): Message | undefined {
    let record: Record<keyof Message, unknown> | undefined;
    while (reader.pos < end) {
      const tag = reader.uint32();
      const wire = tag & 7;
      const known = byNumber[tag >>> 3] ?? unknownNumber(tag >>> 3, wire);
      if (known?.field.wire !== wire) {
        reader.skip(wire, tag >>> 3);
        continue;
      }
      const value = known.field.read(reader, record?.[known.name]);
      if (value === undefined) continue;
      record ??= {} as Record<keyof Message, unknown>;
      record[known.name] = value;
    }
    return record as Message | undefined;
  }

  return {
    wire: WireType.LengthDelimited,
    read: reader => readUntil(reader.uint32() + reader.pos, reader),
    decode: encoded => readUntil(encoded.length, new BinaryReader(encoded)) ?? ({} as Message),
  };
}

/** A protobuf map arrives as one small message for each entry. */
export function map<Value>(value: Field<Value>): Field<Record<string, Value>> {
  const entry = message<{ key?: number; value?: Value }>({ key: [1, int32], value: [2, value] });
  return {
    wire: WireType.LengthDelimited,
    read(reader, record = {}) {
      const { key = 0, value } = entry.read(reader, undefined) ?? {};
      if (value !== undefined) record[key] = value;
      return record;
    },
  };
}
