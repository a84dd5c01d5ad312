import { schema } from "korvessa-platform/schema/schema";
import { OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** The replies to a message, or the messages that answer none. */
export default paramBuilder(schema({ parentId: OptionalId }), ({ parentId }) => ({
  parentId: parentId ?? null,
}));
