import { fieldOf } from "korvessa-platform/documents/path";
import { type Fields, isFields } from "korvessa-platform/ejson";
import type { FieldContext, Given, WriteKind } from "korvessa-platform/schema/schema";

type Names = readonly string[];
type Holder = Fields | unknown[];

/** Where a field stands, or would stand, in a write. */
export type Place = Readonly<{
  /** What holds the value; absent while the modifier does not name the field yet. */
  holder: Holder | undefined;
  name: string;
  /** The dotted path from the top of the document. */
  key: string;
  operator: string | null;
}>;

/** One line of a modifier: `{ $set: { "address.city": … } }`. */
type Entry = Readonly<{ operator: string; operands: Fields; key: string; names: Names }>;

const NOTHING: Given = { value: undefined, isSet: false, operator: null };
export const ADDING: ReadonlySet<string> = new Set(["$push", "$addToSet"]);
/** The operators whose operand is, or becomes a part of, the stored value. */
const SETTING: ReadonlySet<string> = new Set(["$set", "$setOnInsert", "$min", "$max"]);

/** Whether a name in a path stands for an element of a list: its number, "$", "$[]" or "$[name]". */
export const isElement = (name: string): boolean => /^(?:\d+|\$(?:\[.*\])?)$/.test(name);

const agrees = (generic: string | undefined, name: string | undefined): boolean =>
  generic === name || (generic === "$" && name !== undefined && isElement(name));

/** Whether two paths lead the same way as far as both go. */
function runsAlong(generic: Names, names: Names): boolean {
  for (let depth = 0; depth < generic.length && depth < names.length; depth++)
    if (!agrees(generic[depth], names[depth])) return false;
  return true;
}

const readIn = (holder: Holder, name: string): unknown =>
  Array.isArray(holder) ? holder[Number(name)] : fieldOf(holder, name);

const valueIn = (value: unknown, names: Names): unknown =>
  names.reduce<unknown>(
    (inner, name) => (Array.isArray(inner) || isFields(inner) ? readIn(inner, name) : undefined),
    value,
  );

/** The elements that `$push` and `$addToSet` add, when they name several. */
export const eachOf = (operand: unknown): unknown[] | undefined =>
  isFields(operand) && Array.isArray(operand["$each"]) ? operand["$each"] : undefined;

/** Adds the objects at a path inside a value: one for each element of the lists on the way. */
export function objectsIn(value: unknown, names: Names, found: Fields[], depth = 0): Fields[] {
  const name = names[depth];
  if (name === undefined) {
    if (isFields(value)) found.push(value);
  } else if (name === "$") {
    if (Array.isArray(value)) for (const element of value) objectsIn(element, names, found, depth + 1);
  } else if (isFields(value)) objectsIn(fieldOf(value, name), names, found, depth + 1);
  return found;
}

/** Adds the places of a field inside a value: one for each element of the lists on the way. */
function placesIn(
  holder: unknown,
  names: Names,
  depth: number,
  key: string,
  operator: string | null,
  found: Place[],
) {
  const name = names[depth];
  if (name === undefined) return;
  const isLast = depth === names.length - 1;
  if (name === "$") {
    if (!Array.isArray(holder)) return;
    for (const [index, element] of holder.entries()) {
      const path = `${key}.${index}`;
      if (isLast) found.push({ holder, name: String(index), key: path, operator });
      else placesIn(element, names, depth + 1, path, operator, found);
    }
  } else if (isFields(holder)) {
    const path = key === "" ? name : `${key}.${name}`;
    if (isLast) found.push({ holder, name, key: path, operator });
    else placesIn(fieldOf(holder, name), names, depth + 1, path, operator, found);
  }
}

/** A document or a modifier on its way into a collection, as rules and automatic values see it. */
export class Write {
  #entries: readonly Entry[] | undefined;

  constructor(
    readonly fields: Fields,
    readonly isModifier: boolean,
    readonly kind: WriteKind | undefined,
  ) {}

  /** What the write says about the field at a path. */
  given(path: string): Given {
    if (!this.isModifier) {
      const value = path.includes(".") ? valueIn(this.fields, path.split(".")) : fieldOf(this.fields, path);
      return value === undefined ? NOTHING : { value, isSet: true, operator: null };
    }
    const names = path.split(".");
    for (const { operator, operands, key, names: named } of this.entries) {
      if (named.length > names.length || !named.every((name, depth) => name === names[depth])) continue;
      if (operator === "$unset") return { value: undefined, isSet: true, operator };
      const value = valueIn(operands[key], names.slice(named.length));
      if (value !== undefined) return { value, isSet: true, operator };
    }
    return NOTHING;
  }

  /** Where a field has a value in this write, or could get one. */
  places(names: Names): readonly Place[] {
    const [first = "", ...inner] = names;
    if (!this.isModifier && inner.length === 0)
      return [{ holder: this.fields, name: first, key: first, operator: null }];
    const found: Place[] = [];
    if (!this.isModifier) {
      placesIn(this.fields, names, 0, "", null, found);
      return found;
    }
    let isMadeByInner = false;
    for (const entry of this.entries) {
      const depth = entry.names.length;
      if (!runsAlong(names, entry.names)) continue;
      if (depth > names.length) isMadeByInner = true;
      else if (depth < names.length) this.#placesInside(entry, names, found);
      else found.push({ holder: entry.operands, name: entry.key, key: entry.key, operator: entry.operator });
    }
    if (isMadeByInner || found.length > 0) return found;
    if (inner.length === 0) return [{ holder: undefined, name: first, key: first, operator: "$set" }];
    return this.#placesBeside(names);
  }

  #placesInside({ operator, operands, key, names: { length } }: Entry, names: Names, found: Place[]): void {
    const operand = operands[key];
    if (SETTING.has(operator)) placesIn(operand, names, length, key, operator, found);
    if (!ADDING.has(operator)) return;
    const elements = eachOf(operand);
    if (elements) placesIn(elements, names, length, key, operator, found);
    else if (names.length === length + 1)
      found.push({ holder: operands, name: key, key: `${key}.0`, operator });
    else placesIn(operand, names, length + 1, `${key}.0`, operator, found);
  }

  /** An inner field that the modifier does not mention can still be set by it, but not in unknown elements. */
  #placesBeside(names: Names): readonly Place[] {
    const parent = names.slice(0, -1);
    const last = names.at(-1) ?? "";
    const keys = new Set<string>();
    if (parent.at(-1) !== "$") {
      for (const { names: named } of this.entries) {
        if (named.length > parent.length && runsAlong(parent, named))
          keys.add([...named.slice(0, parent.length), last].join("."));
      }
    }
    if (keys.size === 0 && !names.includes("$") && this.kind !== "upsert") keys.add(names.join("."));
    return [...keys].map((key) => ({ holder: undefined, name: key, key, operator: "$set" }));
  }

  put({ holder, name, key, operator }: Place, value: unknown): void {
    if (holder === undefined || operator === "$unset") {
      if (holder) this.remove({ holder, name, key, operator });
      this.#operandsOf("$set")[key] = value;
    } else if (Array.isArray(holder)) holder[Number(name)] = value;
    else holder[name] = value;
    this.#entries = undefined;
  }

  /** Gives a new document the value, and leaves one that is there as it is. */
  putOnInsert(place: Place, value: unknown): void {
    if (!this.isModifier) {
      this.put(place, value);
      return;
    }
    this.remove(place);
    if (this.kind === "upsert") this.#operandsOf("$setOnInsert")[place.key] = value;
  }

  remove({ holder, name }: Place): void {
    if (Array.isArray(holder)) holder.splice(Number(name), 1);
    else if (holder && Object.hasOwn(holder, name)) delete holder[name];
    else return;
    this.#entries = undefined;
  }

  /** Takes out the lines of a modifier that change something inside a field. */
  removeInside(names: Names): void {
    for (const { operands, key, names: named } of this.isModifier ? this.entries : []) {
      if (named.length > names.length && runsAlong(names, named))
        this.remove({ holder: operands, name: key, key, operator: null });
    }
  }

  get entries(): readonly Entry[] {
    this.#entries ??= Object.entries(this.fields).flatMap(([operator, operands]) =>
      isFields(operands)
        ? Object.keys(operands).map((key) => ({ operator, operands, key, names: key.split(".") }))
        : [],
    );
    return this.#entries;
  }

  /** Whether the write says anything about a field, what is inside it or what holds it. */
  mentions(names: Names): boolean {
    if (!this.isModifier) return Object.hasOwn(this.fields, names[0] ?? "");
    return this.entries.some(({ names: named }) => runsAlong(names, named));
  }

  #operandsOf(operator: string): Fields {
    const present = this.fields[operator];
    if (isFields(present)) return present;
    this.#entries = undefined;
    return (this.fields[operator] = {});
  }

  /** Whether a place is a line of the modifier itself, so that the fields beside it are other lines. */
  isLine({ holder, name, key }: Place): boolean {
    return this.isModifier && (holder === undefined || name === key);
  }

  valueAt({ holder, name, operator }: Place): unknown {
    return holder === undefined || operator === "$unset" ? undefined : readIn(holder, name);
  }

  /** What a rule or an automatic value sees; `base` tells the path, with its last point, of the schema that has it. */
  context(place: Place, base: () => string): FieldContext {
    const { holder, key, operator } = place;
    const value = this.valueAt(place);
    const beside = !this.isLine(place) && isFields(holder) ? holder : undefined;
    const parent = key.lastIndexOf(".");
    return {
      value,
      isSet: value !== undefined || (operator === "$unset" && holder !== undefined),
      operator,
      key,
      isModifier: this.isModifier,
      write: this.kind,
      field: (path) => this.given(base() + path),
      sibling: (name) => {
        if (!beside) return this.given(key.slice(0, parent + 1) + name);
        const found = fieldOf(beside, name);
        return { value: found, isSet: found !== undefined, operator };
      },
      parent: () => (parent === -1 ? NOTHING : this.given(key.slice(0, parent))),
    };
  }
}
