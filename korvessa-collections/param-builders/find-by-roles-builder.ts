import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** What the reader's roles let them see: records with one of the first roles, and none of the second. */
export default paramBuilder(
  schema({ matchNothing: Flag })
    .extend(idsSchema("canRolesIds", { optional: true }))
    .extend(idsSchema("cannotRolesIds", { optional: true })),
  ({ canRolesIds = [], cannotRolesIds = [], matchNothing }) => {
    // A list of roles never equals this object.
    if (matchNothing) return { rolesIds: { doesNotExist: { $exists: true } } };
    const rolesIds = {
      ...(canRolesIds.length > 0 && { $in: canRolesIds }),
      ...(cannotRolesIds.length > 0 && { $nin: cannotRolesIds }),
    };
    return Object.keys(rolesIds).length > 0 ? { rolesIds } : {};
  },
);
