import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** A person's own requests. */
export const findByPersonId = paramBuilder(
  idSchema("personId", { optional: true }),
  equalsId("personId", "requesterId"),
);
