import { table, valuesOf, type ValueOf } from "./table";

export const LIST_FILTER_GROUP = table({ PRESET: "Preset", CUSTOM: "Custom" });

export const LIST_FILTER_PRESET_FILTERS = table({ EVERYONE: "everyone" });

/** What kind of value a filter compares. */
export const LIST_FILTER_TYPES = table({
  STRING: "String",
  LIST: "List",
  MEETING: "Meeting",
  MY_AGENDA: "My Agenda",
  BOOLEAN: "Boolean",
  DATE: "Date",
  NUMBER: "Number",
});

/** The row that is being added to a filter, and the two choices of a boolean filter. */
export const LIST_FILTER_KEYS = table({
  NEW_FILTER_KEY: "newFilterKey",
  TRUE_KEY: "TRUE_KEY",
  FALSE_KEY: "FALSE_KEY",
});

/** The only operators that a search term from outside may name. */
export const COMPARATOR_OPERATOR = table({
  EQUALS: "$eq",
  ANY_IN_ARRAY: "$in",
  ALL_IN_ARRAY: "$all",
  NOT_EQUALS: "$ne",
  REGEX: "$regex",
  EXISTS: "$exists",
  GREATER_THAN_EQUAL: "$gte",
  GREATER_THAN: "$gt",
  LESS_THAN: "$lt",
});

export type Comparator = ValueOf<typeof COMPARATOR_OPERATOR>;

export const COMPARATOR_OPERATOR_VALUES = valuesOf<Comparator>(COMPARATOR_OPERATOR);

export type ComparatorOption = Readonly<{ key: Comparator; text: string }>;

/** A filter row, as far as its comparators depend on it. */
export type FilterRow = Readonly<{ filterType?: string; comparator?: string }>;

const { STRING, LIST, MEETING, MY_AGENDA, BOOLEAN, DATE, NUMBER } = LIST_FILTER_TYPES;

/** "Is" belongs to no type: only a filter that already names it is offered it. */
const COMPARATORS: readonly Readonly<{ option: ComparatorOption; types: readonly string[] }>[] = table([
  { option: { key: "$eq", text: "Equals" }, types: [STRING, LIST, BOOLEAN, MEETING, NUMBER] },
  { option: { key: "$ne", text: "Not Equals" }, types: [STRING, LIST, MEETING, NUMBER] },
  { option: { key: "$regex", text: "Contains" }, types: [STRING] },
  { option: { key: "$exists", text: "Is" }, types: [] },
  { option: { key: "$gte", text: "Equals" }, types: [DATE] },
  { option: { key: "$gt", text: "Greater than" }, types: [NUMBER] },
  { option: { key: "$in", text: "In" }, types: [MY_AGENDA] },
]);

export const getFilterTypeOrDefault = (filter?: FilterRow | null): string => filter?.filterType || STRING;

/** The comparators to choose from: the one that the filter already has, else those of its type. */
export function getComparatorsByAttributeFilterType(filter?: FilterRow | null): ComparatorOption[] {
  if (!filter) return [];
  const type = getFilterTypeOrDefault(filter);
  return COMPARATORS.filter(({ option, types }) =>
    filter.comparator ? option.key === filter.comparator : types.includes(type),
  ).map(({ option }) => option);
}

/** A key handler that answers the Enter key, and keeps it from submitting the form around. */
export const onEnter =
  (callback?: () => void) =>
  (event: Pick<KeyboardEvent, "key" | "preventDefault">): void => {
    if (event.key !== "Enter") return;
    event.preventDefault();
    callback?.();
  };
