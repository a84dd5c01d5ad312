import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { date } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { MESSAGE_CATEGORY } from "korvessa-utilities/constants/communication/message-category";
import { MODALITY_VALUES } from "korvessa-utilities/constants/communication/modality";
import { valuesOf } from "korvessa-utilities/constants/table";
import longFormContent from "./long-form-content";
import notificationData from "./notification-data";
import schedule from "./schedule";
import shortFormContent from "./short-form-content";

export const STATUSES = [
  CAMPAIGN_STATUS.SENDING,
  CAMPAIGN_STATUS.QUEUED,
  CAMPAIGN_STATUS.PAUSED,
  CAMPAIGN_STATUS.TEMPLATE,
  CAMPAIGN_STATUS.COMPLETED,
  CAMPAIGN_STATUS.DRAFT,
  CAMPAIGN_STATUS.FAILED,
] as const;

const flag = { type: Boolean, optional: true, defaultValue: false } as const;

/** A message from the community. It belongs to those who receive it: they see what it says, not who else does. */
const campaignSchema = schema(
  {
    /** Senders find the built-in templates by it. */
    name: String,
    isSystem: flag,
    messageCategory: { type: String, optional: true, allowedValues: valuesOf(MESSAGE_CATEGORY) },
    modalities: { type: Array, minCount: 1, maxCount: 4 },
    "modalities.$": { type: String, allowedValues: MODALITY_VALUES },
    shortFormContent: { type: shortFormContent, optional: true },
    longFormContent: { type: longFormContent, optional: true },
    contentLayoutId: Id,
    schedule: { type: schedule, optional: true },
    /** The saved filter that finds the audience. */
    filterId: { ...Id, optional: true, readers: "administrators" },
    /** The audience by the ids of its users. */
    audienceList: { type: Array, optional: true, readers: "administrators" },
    "audienceList.$": Id,
    everyone: flag,
    /** What the tags stand for, by the recipient's user id: among it the links that sign them in. */
    userData: { type: Object, blackbox: true, optional: true, readers: "nobody" },
    notificationData: { type: notificationData, optional: true },
    status: { type: String, allowedValues: STATUSES },
    failure: { type: String, optional: true, readers: "administrators" },
    /** The place of its status in lists. */
    orderableStatus: { type: Number, optional: true },
    lastRanAt: date,
    lastRunId: { type: String, optional: true },
    completedAt: date,
  },
  "owner",
)
  .extend(hasOne("notificationImage", { optional: true }))
  .extend(communityOwned())
  .extend(timestamps);

export type Campaign = DocumentOf<typeof campaignSchema>;

export default campaignSchema;
