import type { Selector } from "korvessa-platform/documents/types";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { filtersCommonSchema } from "korvessa-utilities/common/schema/filters";
import { SEARCH_ALL_FIELD, SEARCH_CACHE_VALUE_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COMPARATOR_OPERATOR, LIST_FILTER_TYPES } from "korvessa-utilities/constants/list-filter";
import { typedWords } from "korvessa-utilities/common/typed-words";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { escapeRegExp } from "korvessa-vendor/lodash";

const searchSchema = filtersCommonSchema().pick("searchBy");

type SearchEntry = NonNullable<DocumentOf<typeof searchSchema>["searchBy"]>[number];

const { EQUALS, NOT_EQUALS, ANY_IN_ARRAY, ALL_IN_ARRAY, REGEX, GREATER_THAN_EQUAL } = COMPARATOR_OPERATOR;

/** Where an entry searches that names no field: what records are found by, and what most are called by. */
const TEXT_FIELDS = [SEARCH_CACHE_VALUE_FIELD, "name"];

/** Values that come by a page's address are texts; the entry's type says what they were. */
const READ_VALUE = new Map<string | undefined, (text: string) => unknown>([
  [LIST_FILTER_TYPES.BOOLEAN, (text) => text === "true"],
  [LIST_FILTER_TYPES.NUMBER, Number],
  [LIST_FILTER_TYPES.DATE, (text) => new Date(text)],
]);

/** To equal several values is to hold one of them. */
const FOR_LISTS = new Map<string, string>([
  [EQUALS, ANY_IN_ARRAY],
  [REGEX, ANY_IN_ARRAY],
  [NOT_EQUALS, "$nin"],
]);

/**
 * Years and ratings are numbers in some records and texts in others, and who asks for them types a text: the number, if
 * it is one.
 */
function numberIn(value: unknown): number | undefined {
  const number = typeof value === "string" ? Number(value) : value;
  return typeof number === "number" && Number.isFinite(number) && String(number) === String(value)
    ? number
    : undefined;
}

/** No character of a typed text has a meaning of its own; accents, upper and lower case count only where that is asked. */
function containing(text: string, { sensitive, interior }: SearchEntry): Selector {
  const typed = text.trim();
  const isStart = interior === false;
  if (sensitive) return { $regex: `${isStart ? "^" : ""}${escapeRegExp(typed)}` };
  return { [isStart ? "$startsWith" : "$contains"]: typed };
}

const trimmed = ({ value }: SearchEntry) => (typeof value === "string" ? value.trim() : value);

/** The condition on the value itself; nothing while no value has been chosen. */
function conditionOf(entry: SearchEntry, comparator: string): Selector | undefined {
  const { type } = entry;
  const value = trimmed(entry);
  if (value == null || value === "") return undefined;
  if (Array.isArray(value)) return { [FOR_LISTS.get(comparator) ?? comparator]: value };
  if (comparator === REGEX && (typeof value === "string" || typeof value === "number"))
    return containing(String(value), entry);
  // Whether there is a date at all is asked with the comparator for dates.
  if (comparator === GREATER_THAN_EQUAL && typeof value === "boolean") return { $exists: value };
  const operand = typeof value === "string" ? (READ_VALUE.get(type)?.(value) ?? value) : value;
  // A box that nobody has ticked says no, and is stored as nothing.
  if (operand === false && comparator === EQUALS) return { $ne: true };
  const [number, forLists] = [numberIn(operand), FOR_LISTS.get(comparator)];
  if (number !== undefined && forLists) return { [forLists]: [number, String(number)] };
  const isList = comparator === ANY_IN_ARRAY || comparator === ALL_IN_ARRAY;
  return { [comparator === REGEX ? EQUALS : comparator]: isList ? [operand] : operand };
}

/** A number contains no text, but whoever looks for "22" means the number too. */
function onField(field: string, condition: Selector, entry: SearchEntry): Selector {
  const number =
    entry.comparator === REGEX && !TEXT_FIELDS.includes(field) ? numberIn(trimmed(entry)) : undefined;
  return number === undefined
    ? { [field]: condition }
    : { $or: [{ [field]: condition }, { [field]: number }] };
}

/** The words of what somebody types in search of a record; nothing unless there are several. */
function wordsOf(entry: SearchEntry): readonly string[] | undefined {
  const { value, field, fieldKey, comparator, sensitive, interior } = entry;
  const isEverywhere = field === SEARCH_ALL_FIELD || fieldKey === SEARCH_ALL_FIELD;
  const isOnTexts = isEverywhere || (comparator === REGEX && TEXT_FIELDS.includes(field ?? ""));
  if (typeof value !== "string" || !isOnTexts || sensitive || interior === false) return undefined;
  const words = typedWords(value);
  return words.length > 1 ? words : undefined;
}

function selectorOf(entry: SearchEntry): Selector | undefined {
  const words = wordsOf(entry);
  if (words) return { $and: words.flatMap((value) => selectorOf({ ...entry, value }) ?? []) };
  const { field, fieldKey, comparator, elemMatch } = entry;
  const isEverywhere = field === SEARCH_ALL_FIELD || fieldKey === SEARCH_ALL_FIELD;
  const condition = conditionOf(entry, isEverywhere ? REGEX : comparator || EQUALS);
  if (!condition) return undefined;
  if (isEverywhere) return { $or: TEXT_FIELDS.map((name) => ({ [name]: condition })) };
  if (!elemMatch) return onField(field, condition, entry);
  const { valueKey, elemFilters } = elemMatch;
  // A text among the filters names a flag that the element must have.
  const filters = elemFilters.map((filter) => (typeof filter === "string" ? { [filter]: true } : filter));
  return { [field]: { $elemMatch: { $and: [onField(valueKey, condition, entry), ...filters] } } };
}

/** The filters of a list: records meet all entries, and one of those that are marked as alternatives. */
export const searchByFieldBuilder = paramBuilder(searchSchema, ({ searchBy }) => {
  const selectors = (isAlternative: boolean) =>
    (searchBy ?? [])
      .filter(({ disjunctive }) => Boolean(disjunctive) === isAlternative)
      .flatMap((entry) => selectorOf(entry) ?? []);
  const [$and, $or] = [selectors(false), selectors(true)];
  return { ...($and.length > 0 && { $and }), ...($or.length > 0 && { $or }) };
});
