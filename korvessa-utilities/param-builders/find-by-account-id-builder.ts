/*
 * Finds records whose `accountId` equals the one in the terms; the converter is also exported
 * alone.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByAccountIdConverter = equalsId("accountId");

export const findByAccountIdBuilder = paramBuilder(idSchema("accountId"), findByAccountIdConverter);
