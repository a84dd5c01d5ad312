import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Requests to a person. */
export const findByRequesteeId = paramBuilder(
  idSchema("requesteeId", { optional: true }),
  equalsId("requesteeId"),
);
