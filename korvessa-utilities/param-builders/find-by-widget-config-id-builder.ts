/*
 * Finds records whose `widgetConfigId` equals the one in the terms; the converter is also exported
 * alone.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByWidgetConfigConverter = equalsId("widgetConfigId");

export const findByWidgetConfigIdBuilder = paramBuilder(
  idSchema("widgetConfigId"),
  findByWidgetConfigConverter,
);
