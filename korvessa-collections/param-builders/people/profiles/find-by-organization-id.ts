/*
 * Selects profiles by `staffOrganizationId`, as an `$or` with a single branch, the same form as
 * the builders by person or meeting. Without an id the selector is empty.
 */
import { idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Or staff of this organisation. */
export const findByOrganizationId = <const Optional extends boolean = false>(options?: {
  optional?: Optional;
}) =>
  paramBuilder(idSchema("organizationId", options), ({ organizationId }) =>
    organizationId ? { $or: [{ staffOrganizationId: organizationId }] } : {},
  );
