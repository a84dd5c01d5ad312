import { schema } from "korvessa-platform/schema/schema";
import { Flag, OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { type ParamBuilder, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * The children of a meeting show only in its own list, which names their `parentId`. The booths of a trade show are
 * its children too, but whoever asks for booths means those of all trade shows. Somebody's own agenda has them all.
 */
const excludeChildMeetings: ParamBuilder<{
  parentId?: string | null | undefined;
  isChildTradeShow?: boolean | undefined;
  withChildren?: boolean | undefined;
}> = paramBuilder(
  schema({ parentId: OptionalId, isChildTradeShow: Flag, withChildren: Flag }),
  ({ parentId, isChildTradeShow, withChildren }) =>
    parentId === undefined && (isChildTradeShow || withChildren) ? {} : { parentId: parentId ?? null },
);

export default excludeChildMeetings;
