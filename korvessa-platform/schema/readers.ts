import type { FieldChoice } from "korvessa-platform/documents/types";
import type { Shape } from "korvessa-platform/schema/compile";
import { READERS, type Readers, type Schema } from "korvessa-platform/schema/schema";

/** Who reads: an administrator, the one to whom the document belongs, a member of its community, or a visitor. */
export type Reader = Exclude<Readers, "nobody">;

const mayRead = (reader: Reader, readers: Readers): boolean =>
  READERS.indexOf(reader) <= READERS.indexOf(readers);

type Paths = Readonly<{ open: readonly string[]; closed: readonly string[] }>;

/** What a reader gets of an object, and what not; an object of which they get all or nothing is one path. */
function pathsOf({ fields }: Shape, reader: Reader, readers: Readers, path = ""): Paths {
  const open: string[] = [];
  const closed: string[] = [];
  for (const [name, { options, kinds }] of fields) {
    const here = options.readers ?? readers;
    const items = kinds.flatMap((kind) => (kind.name === "Array" ? kind.item.kinds : [kind]));
    const inner = items.flatMap((kind) =>
      kind.name === "Object" ? [pathsOf(kind.shape, reader, here, `${path}${name}.`)] : [],
    );
    const openInside = inner.flatMap((paths) => paths.open);
    const closedInside = inner.flatMap((paths) => paths.closed);
    if (openInside.length > 0 && closedInside.length > 0) {
      open.push(...openInside);
      closed.push(...closedInside);
    } else {
      const isOpen =
        openInside.length + closedInside.length > 0 ? openInside.length > 0 : mayRead(reader, here);
      (isOpen ? open : closed).push(path + name);
    }
  }
  return { open, closed };
}

const choose = (paths: readonly string[], isKept: 0 | 1): FieldChoice =>
  Object.fromEntries(paths.map((path) => [path, isKept]));

/** A community's own attribute of its records, as far as it says who reads the values. */
export type ReadAttribute = Readonly<{
  name?: string | undefined;
  displaySignedInUsers?: boolean | undefined;
}>;

function chooseFor({ compiled, readers }: Schema<object>, reader: Reader): FieldChoice | undefined {
  if (readers === undefined) return undefined;
  const { open, closed } = pathsOf(compiled.shape, reader, readers);
  if (mayRead(reader, readers)) return choose(closed, 0);
  return open.length > 0 ? choose(open, 1) : undefined;
}

const known = new WeakMap<Schema<object>, Map<Reader, FieldChoice | undefined>>();

function readableBySchema(schema: Schema<object>, reader: Reader): FieldChoice | undefined {
  const choices = known.get(schema) ?? new Map<Reader, FieldChoice | undefined>();
  known.set(schema, choices);
  if (!choices.has(reader)) choices.set(reader, chooseFor(schema, reader));
  return choices.get(reader);
}

/**
 * The fields of a schema's documents that may leave the server for a kind of reader, as a query takes them.
 * Nothing when the reader may not see these documents at all, as with a schema that does not name its readers.
 * The attributes are those of the community whose records are read: visitors don't get all of their values.
 */
export function readableFields(
  schema: Schema<object>,
  reader: Reader,
  attributes: readonly ReadAttribute[] = [],
): FieldChoice | undefined {
  const choice = readableBySchema(schema, reader);
  const isWithholding = choice && Object.values(choice).every((isKept) => !isKept);
  if (!isWithholding || reader !== "everyone") return choice;
  const withheld = attributes.flatMap(({ name, displaySignedInUsers }) =>
    name && displaySignedInUsers ? [name] : [],
  );
  return withheld.length > 0 ? { ...choice, ...choose(withheld, 0) } : choice;
}
