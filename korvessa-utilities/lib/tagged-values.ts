type Options = Readonly<Record<string, unknown>>;

/** A value, or what makes one, with the words by which it is found. */
export type TaggedValue<Tag extends string, Value> = Readonly<{
  value: Value | ((options?: Options) => Value);
  tags: readonly Tag[];
}>;

/** Called, it draws one of its values. Under each tag lie those that carry it: `faker.lorem.sentence()`. */
export type Faker<Tag extends string, Value> = ((options?: Options) => Value) & {
  readonly [Each in Tag]: Faker<Tag, Value>;
};

const isMaker = <Value>(
  value: Value | ((options?: Options) => Value),
): value is (options?: Options) => Value => typeof value === "function";

/** The order of the tags on the way to a value does not matter. Where no value lies there is no member. */
export function createFaker<const Tag extends string, Value>(
  values: readonly TaggedValue<Tag, Value>[],
): Faker<Tag, Value>;
export function createFaker(values: readonly TaggedValue<string, unknown>[]): unknown {
  const draw = (options?: Options): unknown => {
    const { value } = values[Math.floor(Math.random() * values.length)] ?? {};
    return isMaker(value) ? value(options) : value;
  };
  return new Proxy(draw, {
    get(target, name) {
      const tagged = values.filter(({ tags }) => typeof name === "string" && tags.includes(name));
      return tagged.length > 0 ? createFaker(tagged) : Reflect.get(target, name);
    },
  });
}

type Added = TaggedValue<string, unknown>;

/** A faker that gets its values one by one. */
export type Generator = Faker<string, unknown> &
  Readonly<{ addValue: (value: Added["value"], tags: Added["tags"]) => void }>;

export function createGenerator(): Generator {
  const values: Added[] = [];
  const addValue: Generator["addValue"] = (value, tags) => void values.push({ value, tags });
  return Object.assign(createFaker(values), { addValue });
}
