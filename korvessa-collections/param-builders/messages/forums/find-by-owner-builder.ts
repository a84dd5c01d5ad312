import { schema } from "korvessa-platform/schema/schema";
import { OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** The forum itself, or the one of a meeting or an organisation. */
export default paramBuilder(
  schema({ id: OptionalId, meetingId: OptionalId, organizationId: OptionalId }),
  ({ id, meetingId, organizationId }) => {
    const $or = [
      ...(id ? [{ _id: id }] : []),
      ...(meetingId ? [{ meetingId }] : []),
      ...(organizationId ? [{ organizationId }] : []),
    ];
    return $or.length > 0 ? always({ $or }) : {};
  },
);
