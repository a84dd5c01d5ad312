import { getCollection } from "korvessa-platform/collection/registry";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import type PermissionRole from "korvessa-collections/models/permissions/role";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** By the ids, not by the record: most have the same roles, and a record's change is then no other answer's. */
const known = new ResultCache<readonly PermissionRole[]>({ keyPrefix: "method-shared-getRoles" });

/** Records of which permissions speak: as those who act, or as what is acted on. */
const hasRoles =
  () =>
  <Base extends ClassOf<{ rolesIds?: string[] | undefined }>>(base: Base) =>
    class HasRoles extends base {
      getRoles(): PermissionRole[] {
        const { rolesIds = [] } = this;
        if (rolesIds.length === 0) return [];
        const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES);
        return [...known.recall(rolesIds, () => roles.find({ _id: { $in: rolesIds } }).fetch())];
      }

      hasRole({ _id }: Readonly<{ _id: string }>): boolean {
        return Boolean(this.rolesIds?.includes(_id));
      }
    };

export default hasRoles;
