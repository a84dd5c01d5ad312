import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Built-in records or others; those without the flag pass as either. */
export default paramBuilder(schema({ systemAttribute: Flag }), ({ systemAttribute }) =>
  typeof systemAttribute === "boolean" ? { systemAttribute: { $ne: !systemAttribute } } : {},
);
