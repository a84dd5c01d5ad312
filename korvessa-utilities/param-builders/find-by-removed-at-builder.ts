/*
 * Passes on a date or condition for `removedAt`. Without one nothing is added, so removed records
 * are not filtered out here.
 */
import { schema } from "korvessa-platform/schema/schema";
import { DateOrCondition } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByRemovedAtSchema = schema({ removedAt: DateOrCondition });

export const findByRemovedAtBuilder = paramBuilder(findByRemovedAtSchema, ({ removedAt }) =>
  removedAt ? { removedAt } : {},
);
