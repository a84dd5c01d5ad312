import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { type ParamBuilder, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Finds records by an id that the terms must have under this name, and that the field of this name holds. */
export const createFindByIdKindBuilder = <const Name extends string>(
  fieldName: Name,
): ParamBuilder<{ [Key in Name]: string }> => paramBuilder(idSchema(fieldName), equalsId(fieldName));
