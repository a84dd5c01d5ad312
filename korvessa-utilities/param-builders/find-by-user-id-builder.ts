/*
 * Finds records whose `userId` equals the one in the terms; the schema is exported for use apart.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByUserIdSchema = idSchema("userId");

export const findByUserIdBuilder = paramBuilder(findByUserIdSchema, equalsId("userId"));
