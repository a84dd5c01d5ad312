import { schema } from "korvessa-platform/schema/schema";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { CAMPAIGN_SCHEDULE } from "korvessa-utilities/constants/communication/campaign-schedule";

const isSentOnce = { $or: [{ schedule: null }, { "schedule.repeats": CAMPAIGN_SCHEDULE.NONE }] };

/** Campaigns that are sent again and again, or those that are not. */
export default paramBuilder(schema({ isRecurring: Boolean }), ({ isRecurring }) =>
  always(isRecurring ? { $nor: [isSentOnce] } : isSentOnce),
);
