/*
 * Finds records whose `personId` equals the one in the terms; the converter is also exported
 * alone.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByPersonIdConverter = equalsId("personId");

export const findByPersonIdBuilder = paramBuilder(idSchema("personId"), findByPersonIdConverter);
