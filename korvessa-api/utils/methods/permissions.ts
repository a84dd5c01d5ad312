/*
 * Looks the permissions collection up anew at each call. If it is not registered, the error thrown
 * makes `ValidatedMethod` answer undefined in a simulation and is passed on elsewhere.
 */
import { findCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CollectionNotHereError } from "./collection-of";

export type { Check } from "korvessa-collections/collections/permissions/check";
export type { Source } from "korvessa-collections/collections/permissions/subject";

/** The rules that a community's administrators have made. */
export function permissions() {
  const found = findCollection(COLLECTIONS_NAMES.PERMISSIONS);
  if (!found) throw new CollectionNotHereError("There are no permissions");
  return found;
}
