/*
 * Finds records whose `profileId` equals the one in the terms; the converter is also exported
 * alone.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByProfileIdConverter = equalsId("profileId");

export const findByProfileIdBuilder = paramBuilder(idSchema("profileId"), findByProfileIdConverter);
