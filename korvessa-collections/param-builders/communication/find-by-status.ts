import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";

/** Campaigns of a status; unless one is named, all but templates. */
export default paramBuilder(schema({ status: { type: String, optional: true } }), ({ status }) => ({
  status: status ?? { $ne: CAMPAIGN_STATUS.TEMPLATE },
}));
