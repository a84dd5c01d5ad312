/*
 * Writes down which kind of reader gets which stored field of the sample schemas, and compares the
 * text with a stored snapshot. For a schema, `readersOf` walks the compiled shape and asks `lets`
 * about each path, `describeReaders` groups the paths by reader, and `wrap` breaks long lists. A
 * field that becomes visible to more people thus shows up as a changed line.
 */
import { samplesByCollection, samplesByType } from "korvessa-schema/models/samples/all";
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import type { Shape } from "korvessa-platform/schema/compile";
import { type Reader, readableFields } from "korvessa-platform/schema/readers";
import type { Schema } from "korvessa-platform/schema/schema";
import { expect, test } from "vitest";

/**
 * The order matters: a field is listed under the first kind that gets it, so the widest audience
 * comes first.
 */
const READERS = [
  ["everyone", "visitors"],
  ["members", "members also"],
  ["owner", "the owner also"],
  ["administrators", "administrators also"],
] as const satisfies readonly (readonly [Reader, string])[];

const NOBODY = "nobody";

/** Whether the choice of fields that a query gets lets a field through, with all that is inside it. */
function lets(schema: Schema<object>, reader: Reader, path: string): boolean {
  const choice = readableFields(schema, reader);
  if (!choice) return false;
  // The added dots keep `name` from matching `names`, while a chosen `a` still covers `a.b`.
  const named = Object.keys(choice).some((chosen) => `${path}.`.startsWith(`${chosen}.`));
  // A choice with a 1 lists what is let through; any other lists what is held back, so an empty
  // one lets everything through.
  return Object.values(choice).includes(1) ? named : !named;
}

/** Each stored field with the first kind of reader who gets it; an object with one kind is one field. */
function readersOf(
  schema: Schema<object>,
  { fields }: Shape,
  holder = "",
): readonly (readonly [string, string])[] {
  return [...fields].flatMap(([name, { options, kinds }]) => {
    if (options.virtual) return [];
    const path = holder + name;
    const inner = kinds
      .flatMap((kind) => (kind.name === "Array" ? kind.item.kinds : [kind]))
      .flatMap((kind) => (kind.name === "Object" ? readersOf(schema, kind.shape, `${path}.`) : []));
    // Fields inside are listed one by one only if their readers differ. Otherwise the holder
    // stands for them all, with their common reader.
    if (new Set(inner.map(([, reader]) => reader)).size > 1) return inner;
    const [, first] = READERS.find(([reader]) => lets(schema, reader, path)) ?? [undefined, NOBODY];
    return [[path, inner[0]?.[1] ?? first] as const];
  });
}

/** A text of limited width. */
function wrap(names: readonly string[], indent: string): string {
  const lines: string[] = [""];
  for (const name of names) {
    // The leading space, trimmed later, counts towards the 90, so a line shows at most 89
    // characters unless a single name is longer.
    if (`${lines.at(-1)} ${name}`.length > 90) lines.push("");
    lines.push(`${lines.pop()} ${name}`);
  }
  return lines.map((line) => line.trim()).join(`\n${indent}`);
}

function describeReaders(
  name: string,
  schema: Schema<object>,
  left: ReadonlySet<string> = new Set(),
): string {
  const fields = readersOf(schema, schema.compiled.shape).filter(([path]) => !left.has(path));
  const lines = [...READERS.map(([, title]) => title), NOBODY].flatMap((title) => {
    const names = fields.filter(([, reader]) => reader === title).map(([path]) => path);
    // The indent of 22 is the two spaces plus the padded title, so continued lines start under the
    // first name.
    return names.length > 0 ? [`  ${title.padEnd(20)}${wrap(names, " ".repeat(22))}`] : [];
  });
  return [name, ...lines].join("\n");
}

test("who gets which fields: look through the difference for what is not meant for them", async () => {
  const collections = Object.entries(samplesByCollection).map(([name, { schema }]) =>
    describeReaders(name, schema),
  );
  // Fields shared by all widget configurations would repeat under every type, so they are left out
  // there. Only a path equal to one of these names is dropped.
  const common = new Set(Object.keys(widgetConfigSchema.definition));
  const widgets = Object.entries(samplesByType).map(([type, { schema }]) =>
    describeReaders(type, schema, common),
  );
  // The comparison is asynchronous: without `await` the test could end before a difference is
  // reported.
  await expect(`${[...collections, ...widgets].join("\n\n")}\n`).toMatchFileSnapshot("readers.txt");
});
