/*
 * Finds records whose `containerId` equals the one in the terms; the converter is also exported
 * alone.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByContainerIdConverter = equalsId("containerId");

export const findByContainerIdBuilder = paramBuilder(idSchema("containerId"), findByContainerIdConverter);
