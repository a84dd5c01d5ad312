import { recordOf } from "korvessa-collections/models/record";
import campaignSchema from "korvessa-schema/models/communication/campaign/campaign";

/** A message to many members, sent once, again and again, or on an event. */
export default class Campaign extends recordOf(campaignSchema) {}
