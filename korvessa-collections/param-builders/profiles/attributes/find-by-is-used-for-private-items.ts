/*
 * Selects attributes by the exact value of `isUsedForPrivateItems`: false finds only a stored
 * false, and without the flag there is no condition.
 */
import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByIsUsedForPrivateItems = paramBuilder(
  schema({ isUsedForPrivateItems: Flag }),
  ({ isUsedForPrivateItems }) =>
    typeof isUsedForPrivateItems === "boolean" ? { isUsedForPrivateItems } : {},
);
