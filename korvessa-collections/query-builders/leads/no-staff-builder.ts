/*
 * Turns the `noStaff` flag into a selector for leads.
 */
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

const noStaffSchema = schema({ noStaff: Flag });

/**
 * `$ne: true` also keeps leads without the field, and on `interactions` it drops a lead if a
 * single entry is marked. An unset flag adds no condition.
 */
export const noStaffConverter = ({ noStaff }: DocumentOf<typeof noStaffSchema>) =>
  noStaff ? { isOrganizationStaff: { $ne: true }, "interactions.isOrganizationStaff": { $ne: true } } : {};

/** Leaves out the organisation's own staff. */
export const noStaffBuilder = paramBuilder(noStaffSchema, noStaffConverter);
