/*
 * Describes the log of one campaign run for one recipient, with the steps of e-mail, push message
 * and bulletin side by side. The steps are separate optional flags, not one status, so a log can
 * say sent, delivered and opened at once. Its owner may read it except for the two error fields,
 * which are left to administrators.
 */
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag, text } from "korvessa-schema/types/optional";
import { GeneratedContent } from "./generated-content";

/**
 * Shared by the three `sent…Content` fields, so each channel can keep its own copy of what went
 * out.
 */
const content = { type: GeneratedContent, optional: true } as const;

/** What became of a campaign's sending to one recipient, to whom the log belongs. */
const campaignRunLogSchema = schema(
  {
    campaignRunId: Id,
    profileId: text,
    emailAddress: text,
    emailDisabled: flag,
    emailSkipped: flag,
    emailSent: flag,
    emailDelivered: flag,
    emailBounced: flag,
    emailOpened: flag,
    emailClicked: flag,
    emailFailed: flag,
    emailFailErrors: { ...text, readers: "administrators" },
    pushDisabled: flag,
    pushSent: flag,
    pushDelivered: flag,
    pushFailed: flag,
    pushConverted: flag,
    bulletinDisabled: flag,
    bulletinSent: flag,
    bulletinDelivered: flag,
    notificationSent: flag,
    sentEmailContent: content,
    sentPushNotificationContent: content,
    sentBulletinContent: content,
    /** Somebody is at work on it. */
    started: flag,
    errors: { type: Array, optional: true, readers: "administrators" },
    "errors.$": String,
    completedAt: { type: Date, optional: true },
  },
  "owner",
).extend(communityOwned());

export type CampaignRunLog = DocumentOf<typeof campaignRunLogSchema>;

export default campaignRunLogSchema;
