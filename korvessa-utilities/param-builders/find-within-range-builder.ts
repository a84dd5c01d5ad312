/*
 * Turns a list of ranges, each on a field of its own, into one selector. Plain entries must all
 * hold, while of the disjunctive ones a single match is enough.
 */
import { isFields } from "korvessa-platform/ejson";
import type { Selector } from "korvessa-platform/documents/types";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { Bound, FieldPath, Flag } from "korvessa-utilities/lib/query-builder/fields";
import { type ParamBuilder, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import type { CalendarRange } from "./find-within-calendar-range";

export { toDate } from "korvessa-utilities/lib/query-builder/to-date";

const rangeEntry = schema({
  field: FieldPath,
  lt: Bound,
  gt: Bound,
  lte: Bound,
  gte: Bound,
  disjunctive: Flag,
});

type RangeEntry = DocumentOf<typeof rangeEntry>;

export const findWithinRangeSchema = schema({
  findWithinRange: { type: Array, optional: true, maxCount: 100 },
  "findWithinRange.$": rangeEntry,
});

/**
 * `{ field: "points", gt: 5, lt: "" }` gives `{ points: { $gt: 5 } }`. Null and empty text count
 * as no bound, but 0 is kept; an entry without bounds gives undefined and is dropped from the
 * list.
 */
function conditionOf({ field, lt, gt, lte, gte }: RangeEntry): Selector | undefined {
  const bounds = Object.entries({ $lt: lt, $gt: gt, $lte: lte, $gte: gte }).filter(
    ([, bound]) => bound != null && bound !== "",
  );
  return bounds.length > 0 ? { [field]: Object.fromEntries(bounds) } : undefined;
}

const findWithinEntries = paramBuilder(findWithinRangeSchema, ({ findWithinRange = [] }) => {
  const conditions = (isAlternative: boolean) =>
    findWithinRange
      .filter(({ disjunctive = false }) => disjunctive === isAlternative)
      .flatMap((entry) => conditionOf(entry) ?? []);
  // The names double as selector keys below. Empty lists are left out, because MongoDB refuses an
  // empty `$and` or `$or`.
  const [$and, $or] = [conditions(false), conditions(true)];
  return { ...($and.length > 0 && { $and }), ...($or.length > 0 && { $or }) };
});

/** Records within a list of ranges. The same terms may hold a calendar's range instead, which is not for this builder. */
export const findWithinRangeBuilder: ParamBuilder<{
  /**
   * A calendar's range is an object and not a list, which is how the two are told apart.
   */
  findWithinRange?: readonly RangeEntry[] | CalendarRange | undefined;
}> = (terms) => (isFields(terms["findWithinRange"]) ? {} : findWithinEntries(terms));
