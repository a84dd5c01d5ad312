/*
 * Defines two optional instants and lets the end's check compare it with the start. They are texts
 * in the browser and dates elsewhere, so the check accepts both.
 */
import { isClient } from "korvessa-platform/environment";
import type { Definition, FieldContext } from "korvessa-platform/schema/schema";
import { datesOnDemand } from "korvessa-utilities/common/dates-on-demand";

type Instant = Readonly<{ type: DateConstructor | StringConstructor; optional: true }>;

/**
 * The definitions of a start and an end, which forms in the browser hold as texts. To be spread into a
 * schema's definition.
 */
export function dateInterval<const Start extends string = "startsAt", const End extends string = "endsAt">(
  startsAtField?: Start,
  endsAtField?: End,
): { readonly [Name in Start | End]: Instant };
export function dateInterval(startsAtField = "startsAt", endsAtField = "endsAt"): Definition {
  const instant = { type: isClient ? String : Date, optional: true } as const;
  // Equal instants pass, since only a start after the end is reported. If either side is absent or
  // empty, nothing is compared.
  const startsFirst = ({ value: end, sibling }: FieldContext): string | undefined => {
    const start = sibling(startsAtField).value;
    return isInstant(start) && isInstant(end) && datesOnDemand()(start).isAfter(end)
      ? "startAtAfterEndsAt"
      : undefined;
  };
  return { [startsAtField]: instant, [endsAtField]: { ...instant, custom: startsFirst } };
}

/**
 * May stand below its use, because startsFirst runs only when a value is checked, after the module
 * has loaded.
 */
const isInstant = (value: unknown): value is string | Date =>
  value instanceof Date || (typeof value === "string" && value !== "");
