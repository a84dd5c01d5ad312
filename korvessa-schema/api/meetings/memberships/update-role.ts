import { Id, schema as describe } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { valuesOf } from "korvessa-utilities/constants/table";

export const schema = describe({
  membershipId: Id,
  /** Whether the role may change depends on the meeting. */
  meetingId: Id,
  roleKey: { type: String, allowedValues: valuesOf(ROLES_KEYS) },
}).extend(scopedSchema);
