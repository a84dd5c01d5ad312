import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import countsInvalidatable from "korvessa-schema/types/counts-invalidatable";
import { communityOwned } from "korvessa-schema/types/helpers";
import { date } from "korvessa-schema/types/optional";
import searchCache from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";

/**
 * A visitor's call to the booth of an organisation. It belongs to them and to the organisation's staff, and is
 * open until it is answered, given up or ended.
 */
export const organizationTalkNowSchema = schema(
  {
    organizationId: Id,
    /** The caller. */
    personId: Id,
    declinedBy: { type: Array, optional: true },
    "declinedBy.$": Id,
    /** Whom the call is put through to now. */
    responderId: { ...Id, optional: true },
    /** Whom it was offered to so far. */
    responderIds: { type: Array, optional: true },
    "responderIds.$": Id,
    cancelledAt: date,
    respondedAt: date,
    /** When the caller's page has heard that somebody has answered. */
    followedAt: date,
    endedAt: date,
    /** The visitor chose whom to call. */
    isDirectCall: { type: Boolean, optional: true },
  },
  "owner",
)
  .extend(communityOwned())
  .extend(searchCache)
  .extend(countsInvalidatable)
  .extend(hasOne("meeting", { optional: true }))
  .extend(timestamps);

export type OrganizationTalkNow = DocumentOf<typeof organizationTalkNowSchema>;
