/*
 * Finds records whose `pageId` equals the one in the terms; schema and converter are exported for
 * use apart.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByPageIdSchema = idSchema("pageId");
export const findByPageIdConverter = equalsId("pageId");

export const findByPageIdBuilder = paramBuilder(findByPageIdSchema, findByPageIdConverter);
