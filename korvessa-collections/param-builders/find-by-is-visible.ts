import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Visible members or hidden ones; those without the flag pass as either. */
export const findByIsVisible = paramBuilder(schema({ isVisible: Flag }), ({ isVisible }) =>
  typeof isVisible === "boolean" ? { "membership.isVisible": { $ne: !isVisible } } : {},
);

export default findByIsVisible;
