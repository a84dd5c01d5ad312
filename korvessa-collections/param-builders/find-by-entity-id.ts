/*
 * Limits records to those of one `entityId`, which the terms may leave out.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByEntityIdBuilder = paramBuilder(
  idSchema("entityId", { optional: true }),
  equalsId("entityId"),
);
