import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { type LabelRole, PAGE_MODES } from "korvessa-utilities/constants/permissions";
import { isEqual, pick, pickBy, uniq } from "korvessa-vendor/lodash";

/** A role by its name, or by the label whose carriers have it. */
export type RoleName = string | LabelRole;

/** The names of a record's roles, given those that an administrator has chosen for it. */
type NamesOf = (record: Fields, chosen: readonly RoleName[] | undefined) => readonly RoleName[];

const isRoleName = (value: unknown): value is RoleName => typeof value === "string" || isFields(value);

/** A label that the community does not have stands for nobody. */
function roleIdOf(name: RoleName, communityId: string): string | undefined {
  const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES);
  if (typeof name === "string") return roles.findOrCreateByNameOrLabel(name, communityId);
  const { labelId: _id, labelName, collectionName } = pickBy(name, (value) => typeof value === "string");
  if (!_id && !labelName) return undefined;
  const named = pickBy({ _id, name: labelName, collectionName });
  const label = getCollection(COLLECTIONS_NAMES.LABELS).findOne({ ...named, communityId });
  return label && roles.findOrCreate({ communityId, labelId: label._id });
}

/** The fields by which a record with a mode says who may see it. */
const ACCESS_FIELDS = ["_mode", "_roleNames", "roles", "rolesIds"];

export const concernsAccess = (written: Fields | undefined, ...further: readonly string[]): boolean =>
  Object.keys(pick(written, ACCESS_FIELDS, further)).length > 0;

/**
 * Gives records the roles by which permissions know them, as their mode says. Only in mode "custom" somebody may
 * choose them, by the `_roleNames` of a write or by their ids.
 */
export function followAccess(
  collection: InstanceType<CollectionClass>,
  records: readonly Document[],
  { _roleNames }: Fields,
  namesOf: NamesOf,
): void {
  if (!isServer) return;
  const given = Array.isArray(_roleNames) ? _roleNames.filter(isRoleName) : [];
  const chosen = given.length > 0 ? given : undefined;
  for (const record of records) {
    const { _id, communityId, _mode, rolesIds: present = [] } = record;
    if (typeof communityId !== "string" || (_mode === PAGE_MODES.CUSTOM && !chosen)) continue;
    const ids = namesOf(record, chosen).map((name) => roleIdOf(name, communityId));
    const rolesIds = uniq(ids.filter((id) => id !== undefined));
    if (!isEqual(rolesIds, present))
      collection.update(_id, { $set: { rolesIds } }, { noHooks: true, communityId });
  }
}
