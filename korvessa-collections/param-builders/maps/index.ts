import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** What lies on one map. */
export const findByMapId = paramBuilder(idSchema("mapId", { optional: true }), equalsId("mapId"));

/** What marks one location. */
export const findByLocationId = paramBuilder(
  idSchema("locationId", { optional: true }),
  equalsId("locationId"),
);
