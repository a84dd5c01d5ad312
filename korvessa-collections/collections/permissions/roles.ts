/*
 * Keeps the roles that rules refer to by id, each belonging to a community and known either by a
 * name or by a label. Callers who know which kind they want use `findOrCreate`; those with just a
 * name use `findOrCreateByNameOrLabel`, which settles the kind and then passes on to it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import PermissionRole from "korvessa-collections/models/permissions/role";
import roleSchema from "korvessa-schema/models/permissions/role";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";

/** The name of a built-in role, or the label whose holders have the role. */
type RoleKey = Readonly<{ communityId: string } & ({ name: string } | { labelId: string })>;

/**
 * Source and target names together, because a label could bear either.
 */
const BUILT_IN: ReadonlySet<string> = new Set([...valuesOf(SOURCE_ROLES), ...valuesOf(TARGET_ROLES)]);

/** The names by which permissions speak of people and things. */
class PermissionsRoles extends mix(
  stored({
    name: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
    schema: roleSchema,
    record: PermissionRole,
    associations: {
      label: COLLECTIONS_NAMES.LABELS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(),
  persistable,
  collectionEnhanceable(),
  emitEvent,
) {
  /** The id of the community's role, also when several ask for a new one at once. */
  findOrCreate(role: RoleKey): string {
    // Without the atomic step two callers could both find nothing and insert the role twice.
    return atomic(() => this.findOne(role)?._id ?? this.insert(role));
  }

  /** A label with the name of a built-in role never takes its place. */
  findOrCreateByNameOrLabel(name: string, communityId: string): string {
    // A role already stored under the name wins over a label of that name, so an id handed out
    // earlier stays the answer.
    const role = this.findOne({ communityId, name });
    if (role) return role._id;
    // For a name like that of `TARGET_ROLES.PAGE` labels are not even searched; for another name a
    // label called so supplies the role.
    const label = BUILT_IN.has(name)
      ? undefined
      : getCollection(COLLECTIONS_NAMES.LABELS).findOne({ communityId, name });
    // The label's role may exist already, as the search above went by name, so this looks again by
    // `labelId`. With no label, a role with the plain name is made.
    return this.findOrCreate(label ? { communityId, labelId: label._id } : { communityId, name });
  }

  /**
   * Creates nothing: names without a role are missing from the result, so it can be shorter than
   * the list, and its order need not follow the names.
   */
  getByNames(names: readonly string[], communityId: string): PermissionRole[] {
    return this.find({ communityId, name: { $in: names } }).fetch();
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "permissions-roles": PermissionsRoles;
  }
}

export const RolesCollection = builder(PermissionsRoles, COLLECTIONS_NAMES.PERMISSIONS_ROLES);
