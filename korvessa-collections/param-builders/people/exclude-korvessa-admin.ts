import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Leaves the platform's own staff out unless the terms ask for them. Does so only where it is `queryable`. */
export const excludeKorvessaAdmin = ({ queryable = false } = {}) =>
  paramBuilder(schema({ includeKorvessaAdmin: Flag }), ({ includeKorvessaAdmin }) =>
    queryable && !includeKorvessaAdmin ? { "membership.isKorvessaAdmin": { $ne: true } } : {},
  );
