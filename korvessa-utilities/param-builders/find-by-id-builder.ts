/*
 * Finds one record by the terms' `id`, which is compared with the stored field `_id`.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByIdSchema = idSchema("id");
export const findByIdConverter = equalsId("id", "_id");

export const findByIdBuilder = paramBuilder(findByIdSchema, findByIdConverter);
