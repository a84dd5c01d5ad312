import { oneOf } from "korvessa-platform/schema/schema";
import { virtual } from "korvessa-schema/utils/custom";

/** Lets a write name the roles of a record, or describe them. To be spread into a schema's definition. */
export const _rolesNamesSchema = {
  _roleNames: { type: Array, optional: true, ...virtual() },
  "_roleNames.$": { type: oneOf(Object, String), blackbox: true },
} as const;
