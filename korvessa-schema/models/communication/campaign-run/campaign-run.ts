import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { date } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import externalReferences from "./external-references";

const count = { type: Number, defaultValue: 0, readers: "administrators" } as const;

/** One sending of a campaign. Its recipients see when it was. */
const campaignRunSchema = schema(
  {
    campaignId: Id,
    startedAt: date,
    ranAt: date,
    completedAt: date,
    resumedAt: date,
    /** The recipients, and to how many of them it went and came. */
    total: count,
    sent: count,
    delivered: count,
    externalReferences: { type: externalReferences, optional: true, readers: "administrators" },
    containerId: { type: String, optional: true },
  },
  "owner",
)
  .extend(communityOwned())
  .extend(timestamps);

export type CampaignRun = DocumentOf<typeof campaignRunSchema>;

export default campaignRunSchema;
