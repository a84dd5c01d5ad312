import { schema } from "korvessa-platform/schema/schema";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Built-in roles or a community's own, and the attendee's in any case. */
export default paramBuilder(schema({ isSystem: Flag }), ({ isSystem }) =>
  typeof isSystem === "boolean"
    ? { $or: [{ key: ROLES_KEYS.ATTENDEE }, { isSystem: isSystem || { $ne: true } }] }
    : {},
);
