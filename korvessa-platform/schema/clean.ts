/*
 * Builds a cleaned copy of a document or modifier in two passes. The first follows the shape:
 * `cleanValue` and `cleanFields` call each other to convert, trim and drop, and `cleanModifier`
 * brings the operands of a modifier to them. The second works on that copy through a `Write`:
 * `automate` or `automateDocument` fills in automatic and default values, and `withhold` then
 * takes out what is not to be stored. The order matters, as automatic values are computed from
 * converted fields. `isOfKind`, `findNode` and `itemOf` also serve the check.
 */
import { fieldOf } from "korvessa-platform/documents/path";
import { checkKey, clone, type Fields, isFields } from "korvessa-platform/ejson";
import type { Compiled, FieldNode, Kind, Placed, Shape, Siblings } from "korvessa-platform/schema/compile";
import type { CleanOptions } from "korvessa-platform/schema/schema";
import { eachOf, isElement, objectsIn, type Place, Write } from "korvessa-platform/schema/write";

type How = Readonly<{
  filter: boolean;
  autoConvert: boolean;
  trimStrings: boolean;
  removeEmptyStrings: boolean;
}>;

export function isOfKind(kind: Kind, value: unknown): boolean {
  switch (kind.name) {
    case "String":
      return typeof value === "string";
    case "Number":
    case "Integer":
      // A fraction passes for Integer too, and the check names it as "noDecimal"; NaN counts as no
      // number at all.
      return typeof value === "number" && !Number.isNaN(value);
    case "Boolean":
      return typeof value === "boolean";
    case "Date":
      return value instanceof Date;
    case "Array":
      return Array.isArray(value);
    case "Object":
      return isFields(value);
    case "Any":
      return true;
  }
}

/** The value as the kind has it, where there is a safe way; else the value itself, for the check to refuse. */
function convert(value: unknown, { name }: Kind): unknown {
  if (typeof value === "function" || (typeof value === "object" && !(value instanceof Date))) return value;
  switch (name) {
    case "String":
      if (value instanceof Date) return Number.isNaN(value.getTime()) ? value : value.toISOString();
      return typeof value === "number" || typeof value === "boolean" ? String(value) : value;
    case "Number":
    case "Integer":
      // `Number("")` is 0, so without the test an empty string would become a zero.
      return typeof value === "string" && value !== "" && !Number.isNaN(Number(value))
        ? Number(value)
        : value;
    case "Date":
      if (typeof value !== "string" && typeof value !== "number") return value;
      return Number.isNaN(new Date(value).getTime()) ? value : new Date(value);
    case "Boolean":
      if (typeof value === "number" && !Number.isNaN(value)) return value !== 0;
      return typeof value === "string" ? (BOOLEANS.get(value.toLowerCase()) ?? value) : value;
    case "Array":
      // `cleanValue` goes on with the element: 5 for a list of strings becomes [5] and then ["5"].
      return [value];
    default:
      return value;
  }
}

const BOOLEANS = new Map([
  ["true", true],
  ["false", false],
]);

function cleanValue({ options, kinds }: FieldNode, given: unknown, how: How): unknown {
  if (given === null || given === undefined) return given;
  // A type that already fits wins over conversion: where String or Number is allowed, 5 stays 5.
  // If none fits, the first type is tried.
  const fitting = isOfKind(kinds[0], given) ? kinds[0] : kinds.find((kind) => isOfKind(kind, given));
  const kind = fitting ?? kinds[0];
  const value = fitting || !how.autoConvert ? given : convert(given, kind);
  if (typeof value === "string") return how.trimStrings && options.trim !== false ? value.trim() : value;
  if (kind.name === "Object" && isFields(value)) return cleanFields(kind.shape, value, how);
  // Elements are filtered after cleaning, so " " is trimmed to "" and then removed; null stays.
  if (kind.name === "Array" && Array.isArray(value))
    return value
      .map((element) => cleanValue(kind.item, element, how))
      .filter((element) => element !== undefined && !(element === "" && how.removeEmptyStrings));
  return typeof value === "object" ? clone(value) : value;
}

function cloneField(name: string, value: unknown): unknown {
  // No schema vouches for this name, so it is tested first.
  checkKey(name);
  return clone(value);
}

/** Nothing is left of an object all of whose fields are unknown. */
function cleanFields(shape: Shape, fields: Fields, how: How): Fields | undefined {
  if (shape.isFree) return clone(fields);
  // The engine reads a copy much faster than an object that grows field by field.
  const cleaned = { ...fields };
  let isEmptied = false;
  for (const name of Object.keys(cleaned)) {
    const value = cleaned[name];
    const node = shape.fields.get(name);
    const kept = node ? cleanValue(node, value, how) : how.filter ? undefined : cloneField(name, value);
    if (kept === undefined || (kept === "" && node && how.removeEmptyStrings)) {
      delete cleaned[name];
      // Just the loss of an unknown field counts: { x: 1 } with x unknown gives undefined and
      // vanishes from its parent, while { name: "" } gives {}.
      isEmptied ||= !node && value !== undefined;
    } else if (kept !== value) cleaned[name] = kept;
  }
  return isEmptied && Object.keys(cleaned).length === 0 ? undefined : cleaned;
}

const ANYTHING: FieldNode = {
  options: { optional: true, trim: false },
  kinds: [{ name: "Any" }],
  hasRules: false,
};

/** What a schema says about the field at a path. */
export function findNode(shape: Shape, [name = "", ...inner]: readonly string[]): FieldNode | undefined {
  // A free object allows a path of any depth, except through "__proto__".
  if (shape.isFree) return name === "__proto__" || inner.includes("__proto__") ? undefined : ANYTHING;
  const node = shape.fields.get(name);
  return node && findInside(node, inner);
}

function findInside(node: FieldNode, names: readonly string[]): FieldNode | undefined {
  const [name, ...inner] = names;
  if (name === undefined) return node;
  for (const kind of node.kinds) {
    // An object takes all names, a list uses up the first as the index: "rooms.0.zip" goes from
    // the list `rooms` past "0" to its element and there to `zip`.
    const found =
      kind.name === "Object"
        ? findNode(kind.shape, names)
        : kind.name === "Array" && isElement(name)
          ? findInside(kind.item, inner)
          : undefined;
    if (found) return found;
  }
  return undefined;
}

/** The node of the elements of a list; in a free object there may be lists of anything. */
export const itemOf = ({ kinds }: FieldNode): FieldNode | undefined =>
  kinds.flatMap((kind) => (kind.name === "Array" ? [kind.item] : kind.name === "Any" ? [ANYTHING] : []))[0];

function cleanAdded(node: FieldNode, operand: unknown, how: How): unknown {
  const item = itemOf(node) ?? ANYTHING;
  const elements = eachOf(operand);
  if (!elements || !isFields(operand)) return cleanValue(item, operand, how);
  return { ...clone(operand), $each: elements.map((element) => cleanValue(item, element, how)) };
}

function cleanOperand(operator: string, node: FieldNode, operand: unknown, how: How): unknown {
  switch (operator) {
    case "$push":
    case "$addToSet":
      return cleanAdded(node, operand, how);
    case "$pull":
      // An object here is a condition rather than an element, so it is copied as it is; a plain
      // value is converted like the elements, so that it can equal them.
      return isFields(operand) ? clone(operand) : cleanValue(itemOf(node) ?? ANYTHING, operand, how);
    case "$pullAll":
    case "$pop":
    case "$rename":
      return clone(operand);
    default:
      return cleanValue(node, operand, how);
  }
}

function cleanModifier(shape: Shape, modifier: Fields, how: How): Fields {
  const cleaned: Fields = {};
  const unset: Fields = {};
  for (const [operator, operands] of Object.entries(modifier)) {
    checkKey(operator);
    // `$unset` keeps fields the schema does not know, so that they can still be removed.
    if (!isFields(operands) || operator === "$unset") {
      if (operands !== undefined) cleaned[operator] = clone(operands);
      continue;
    }
    // An empty string in `$set` means removal: { $set: { name: "" } } becomes { $unset: { name: ""
    // } }. Other operators keep empty strings.
    const howHere = operator === "$set" ? how : { ...how, removeEmptyStrings: false };
    const kept: Fields = {};
    for (const [key, operand] of Object.entries(operands)) {
      checkKey(key);
      const node = findNode(shape, key.split(".")) ?? (how.filter ? undefined : ANYTHING);
      if (!node || operand === undefined) continue;
      const value = cleanOperand(operator, node, operand, howHere);
      if (value === "" && howHere.removeEmptyStrings) unset[key] = "";
      else if (value !== undefined) kept[key] = value;
    }
    cleaned[operator] = kept;
  }
  // Merged after the loop, because a given `$unset` may come after `$set` and would otherwise
  // overwrite these.
  if (Object.keys(unset).length > 0)
    cleaned["$unset"] = { ...(isFields(cleaned["$unset"]) && cleaned["$unset"]), ...unset };
  return cleaned;
}

/** A default fills what a new document lacks, and what an object lacks that an update sets as a whole. */
function applyDefault(write: Write, place: Place, value: unknown): void {
  if (write.isLine(place)) write.putOnInsert(place, clone(value));
  else write.put(place, clone(value));
}

function automate(write: Write, { names, options, base }: Placed): void {
  const { autoValue, defaultValue, changesGivenOnly } = options;
  // In a plain update a default matters just inside an object being set, so without a mention of
  // the field nothing is done. An upsert may insert a document and needs it anyway.
  const isIdle = changesGivenOnly || (!autoValue && write.isModifier && write.kind !== "upsert");
  if (isIdle && !write.mentions(names)) return;
  // From the last on, so that an element can take itself out of its list.
  for (const place of write.places(names).toReversed()) {
    let isUnset = false;
    if (autoValue) {
      // The part of the key that leads to the field's own schema: with base 2, "rooms.0.zip" gives
      // "rooms.0.".
      const schemaPath = (): string =>
        base === 0 ? "" : `${place.key.split(".").slice(0, base).join(".")}.`;
      const unset = (): void => void (isUnset = true);
      const value = autoValue(Object.assign(write.context(place, schemaPath), { unset }));
      if (isUnset) write.remove(place);
      if (value !== undefined) write.put(place, value);
    }
    // Read again after `autoValue`, so a value put there keeps the default away; null counts as
    // present, and `unset` leaves the field without a default.
    const isLacking = defaultValue !== undefined && !isUnset && write.valueAt(place) === undefined;
    // A default on an `$unset` line would bring back the field that is being removed.
    if (isLacking && place.operator !== "$unset") applyDefault(write, place, defaultValue);
  }
}

/** Documents mostly get defaults, many in the same object: it is looked up once for all of them. */
function automateDocument(write: Write, { parent, fields }: Siblings): void {
  let holders: readonly Fields[] | undefined;
  for (const placed of fields) {
    const { autoValue, defaultValue } = placed.options;
    if (autoValue) automate(write, placed);
    else {
      const name = placed.names.at(-1) ?? "";
      holders ??= objectsIn(write.fields, parent, []);
      // Each holder gets its own copy, so changing a default list in one object does not change
      // another.
      for (const holder of holders)
        if (fieldOf(holder, name) === undefined) holder[name] = clone(defaultValue);
    }
  }
}

/** Takes out of a write what is not to be stored. */
function withhold(write: Write, { virtual, readOnly }: Compiled): void {
  for (const { names } of virtual) {
    if (!write.mentions(names)) continue;
    write.removeInside(names);
    // Going backwards keeps the positions of earlier elements right while later ones are taken
    // out.
    for (const place of write.places(names).toReversed()) write.remove(place);
  }
  if (!write.isModifier) return;
  for (const { names } of readOnly) {
    write.removeInside(names);
    for (const place of write.places(names)) {
      const value = write.valueAt(place);
      if (write.isLine(place) && place.operator !== "$setOnInsert") write.putOnInsert(place, value);
    }
  }
}

/** The value as it may be stored or used; the one that is given stays as it is. */
export function clean(compiled: Compiled, value: object, options: CleanOptions): Fields {
  const {
    write: kind,
    isModifier = false,
    isUpsert = false,
    getAutoValues = true,
    filter = true,
    autoConvert = true,
    trimStrings = true,
    removeEmptyStrings = true,
  } = options;
  const how = { filter, autoConvert, trimStrings, removeEmptyStrings };
  const given = isFields(value) ? value : {};
  const cleaned = isModifier
    ? cleanModifier(compiled.shape, given, how)
    : (cleanFields(compiled.shape, given, how) ?? {});
  const write = new Write(cleaned, isModifier, isUpsert ? "upsert" : kind);
  // `automatic` has parents before their fields, so an object that comes from a default gets the
  // defaults of its own fields next.
  if (getAutoValues && isModifier) for (const placed of compiled.automatic) automate(write, placed);
  if (getAutoValues && !isModifier)
    for (const siblings of compiled.automaticSiblings) automateDocument(write, siblings);
  // Last, so that automatic values can still be derived from virtual fields.
  if (kind) withhold(write, compiled);
  if (!isModifier) return cleaned;
  // Operators whose fields were all dropped go too: { $set: { x: 1 } } with x unknown gives {}.
  return Object.fromEntries(
    Object.entries(cleaned).filter(([, operands]) => !isFields(operands) || Object.keys(operands).length > 0),
  );
}
