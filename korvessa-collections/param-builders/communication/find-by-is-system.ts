import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Leaves built-in campaigns out unless they are asked for. */
export default paramBuilder(schema({ isSystem: Flag }), ({ isSystem }) =>
  isSystem ? {} : { isSystem: false },
);
