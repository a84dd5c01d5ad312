/*
 * Filters by `isMapped`, or adds no condition if the terms do not say.
 */
import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * The type is tested because false is a filter too.
 */
export default paramBuilder(schema({ isMapped: Flag }), ({ isMapped }) =>
  typeof isMapped === "boolean" ? { isMapped } : {},
);
