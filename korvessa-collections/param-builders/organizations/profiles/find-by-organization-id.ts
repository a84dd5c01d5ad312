import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Records of an organisation, which stands in a field of its own (`singular`) or in a list. */
export const byOrganizationId = <const Optional extends boolean = false>(
  optional?: Optional,
  singular = false,
) =>
  paramBuilder(
    idSchema("organizationId", { optional }),
    equalsId("organizationId", singular ? "organizationId" : "organizationIds"),
  );
