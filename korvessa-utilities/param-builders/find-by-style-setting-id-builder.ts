/*
 * Finds records whose `styleSettingId` equals the one in the terms; the converter is also exported
 * alone.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByStyleSettingIdConverter = equalsId("styleSettingId");

export const findByStyleSettingIdBuilder = paramBuilder(
  idSchema("styleSettingId"),
  findByStyleSettingIdConverter,
);
