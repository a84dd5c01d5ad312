import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Roles that a meeting's page hides, or those that it shows; those without the flag pass as either. */
export const findByHideOnDetails = paramBuilder(schema({ hideOnDetails: Flag }), ({ hideOnDetails }) =>
  typeof hideOnDetails === "boolean" ? { hideOnDetails: { $ne: !hideOnDetails } } : {},
);
