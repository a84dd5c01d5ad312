import { recordOf } from "korvessa-collections/models/record";
import campaignRunLogSchema from "korvessa-schema/models/communication/campaign-run/campaign-run-log";

/** What one recipient got of one sending. */
export default class CampaignRunLog extends recordOf(campaignRunLogSchema) {}
