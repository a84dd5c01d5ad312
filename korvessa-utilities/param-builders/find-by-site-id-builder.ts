/*
 * Finds records whose single `siteId` equals the one in the terms.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findBySiteConverter = equalsId("siteId");

export const findBySiteIdBuilder = paramBuilder(idSchema("siteId"), findBySiteConverter);
