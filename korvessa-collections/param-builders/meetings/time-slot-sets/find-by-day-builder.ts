/*
 * Selects records by the day that their start and end fall in.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * Either bound may be left out, but one alone sets no condition: the converter needs both.
 */
const date = { type: Date, optional: true } as const;

/** What lies wholly within a day. */
export const findByDayBuilder = paramBuilder(
  schema({ startOfDay: date, endOfDay: date }),
  ({ startOfDay, endOfDay }) =>
    startOfDay && endOfDay ? { startsAt: { $gte: startOfDay }, endsAt: { $lte: endOfDay } } : {},
);
