import { schema } from "korvessa-platform/schema/schema";
import { Flag, IdOrCondition } from "korvessa-utilities/lib/query-builder/fields";
import { type ParamBuilder, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Leads that a staff member looks after; with null those that nobody does. */
export const staffAssignedToBuilder: ParamBuilder<{
  staffAssignedTo?: string | object | null | undefined;
  ignoreStaffAssignedTo?: boolean | undefined;
}> = paramBuilder(
  schema({ staffAssignedTo: IdOrCondition, ignoreStaffAssignedTo: Flag }),
  ({ staffAssignedTo, ignoreStaffAssignedTo }) =>
    ignoreStaffAssignedTo || staffAssignedTo === undefined ? {} : { staffAssignedTo },
);
