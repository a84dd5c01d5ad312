/*
 * Passes on a whole `skip` of 0 or more, and 0 without one.
 */
import { Integer, schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const skipBuilder = paramBuilder(
  schema({ skip: { type: Integer, min: 0, optional: true } }),
  ({ skip }) => ({ skip: skip ?? 0 }),
);
