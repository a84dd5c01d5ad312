import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** The API layer takes this key out of the terms. Where it comes as far as here, no record has the field. */
export const skipPermissionsBuilder = paramBuilder(
  schema({ _skipPermissions: Flag }),
  ({ _skipPermissions }) => (_skipPermissions ? { _skipPermissions } : {}),
);
