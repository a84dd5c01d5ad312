/*
 * Selects permission rules by `group`; an absent or empty one sets no condition.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export default paramBuilder(schema({ group: { type: String, optional: true } }), ({ group }) =>
  group ? { group } : {},
);
