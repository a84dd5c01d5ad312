import { schema } from "korvessa-schema/schema";
import { OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { type ParamBuilder, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** The children of a meeting show only in its own list, which names their `parentId`. */
const excludeChildMeetings: ParamBuilder<{ parentId?: string | null | undefined }> = paramBuilder(
  schema({ parentId: OptionalId }),
  ({ parentId = null }) => ({ parentId }),
);

export default excludeChildMeetings;
