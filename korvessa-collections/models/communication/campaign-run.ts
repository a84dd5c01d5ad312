import { recordOf } from "korvessa-collections/models/record";
import campaignRunSchema from "korvessa-schema/models/communication/campaign-run/campaign-run";

/** One sending of a campaign. */
export default class CampaignRun extends recordOf(campaignRunSchema) {}
