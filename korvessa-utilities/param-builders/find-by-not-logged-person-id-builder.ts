import { idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Records of anybody but the signed-in person. */
export const findByNotLoggedPersonIdBuilder = (fieldName = "personId") =>
  paramBuilder(idSchema("loggedPersonId"), ({ loggedPersonId }) => ({
    [fieldName]: { $ne: loggedPersonId },
  }));
