/*
 * Turns the value of a search term into what people read. `keywordOf` picks a way to show it by
 * the attribute's filter type: words for yes and no, a short day for dates, labels for lists.
 * Types without an entry in the table show texts and numbers as they are and give null for
 * anything else.
 */
import type { FilterOption, MappedAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { displayValue } from "korvessa-ui/components/shared/search-filter-sort/filters/boolean";
import { choicesOf } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import { chosenOf } from "korvessa-ui/components/shared/search-filter-sort/filters/list";
import { LIST_FILTER_TYPES } from "korvessa-utilities/constants/list-filter";
import { Fragment } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

type Show = (value: unknown, attribute: MappedAttribute, chosenLabels: readonly FilterOption[]) => ReactNode;

const { BOOLEAN, DATE, LIST } = LIST_FILTER_TYPES;

/**
 * Keeps the last two digits and pads with a zero: 2026 becomes "26", 7 becomes "07".
 */
const twoDigits = (count: number): string => String(count % 100).padStart(2, "0");

/** A day as "24-12-26". */
function dayOf(value: unknown): string | null {
  const date = value instanceof Date || typeof value === "string" ? new Date(value) : undefined;
  // A text that cannot be parsed gives an invalid date, whose time is NaN; without this check
  // "NaN" would be shown.
  if (!date || Number.isNaN(date.getTime())) return null;
  // Months count from zero, hence the + 1. The day is that of the local time zone.
  return [date.getDate(), date.getMonth() + 1, date.getFullYear()].map(twoDigits).join("-");
}

const answer: Show = (value, { options }) => displayValue(value, options);

const SHOWN: Readonly<Record<string, Show>> = {
  [BOOLEAN]: answer,
  // People are asked whether there is a date; an address may name one.
  [DATE]: (value, ...rest) => (typeof value === "boolean" ? answer(value, ...rest) : dayOf(value)),
  // Labels appear in the order of the options, not in that of choosing. `chosenLabels` step in
  // where the attribute has no options of its own, and a chosen value without a matching option is
  // left out.
  [LIST]: (value, { options }, chosenLabels) => {
    const own = choicesOf(options);
    const chosen = chosenOf(value);
    return (own.length > 0 ? own : chosenLabels)
      .filter((option) => chosen.includes(option.value))
      .map(({ value: id, label }, index) => (
        <Fragment key={id}>
          {index > 0 && ", "}
          {label}
        </Fragment>
      ));
  },
};

/** What is searched for in an attribute, as people read it. */
export function keywordOf(
  attribute: MappedAttribute,
  value: unknown,
  chosenLabels: readonly FilterOption[] = [],
): ReactNode {
  const show = SHOWN[attribute.filterType ?? ""];
  if (show) return show(value, attribute, chosenLabels);
  return typeof value === "string" || typeof value === "number" ? value : null;
}
