/*
 * Gives a typical document and a typical change for each collection that has to do with sending
 * messages: campaigns, their runs, the logs of runs and the layouts of content. Each entry pairs
 * these with the schema through `sample` and is filed under the collection's name, by which the
 * full set of samples is merged.
 */
import campaignSchema from "korvessa-schema/models/communication/campaign/campaign";
import campaignRunSchema from "korvessa-schema/models/communication/campaign-run/campaign-run";
import campaignRunLogSchema from "korvessa-schema/models/communication/campaign-run/campaign-run-log";
import contentLayoutSchema from "korvessa-schema/models/communication/content-layout/content-layout";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Spread into the documents that carry both an owner and time stamps; the log of a run names its
 * community alone.
 */
const owned = { communityId: ID, ...STAMPS };

/**
 * The changes follow a campaign as it is sent: its status goes from "queued" to "completed", a run
 * counts 2 sent instead of 1, and a log gets its end and an error. The person in `audienceList` is
 * also the key in `userData`, which ties the sign-in link to its receiver. The run pushes to a
 * nested list that its document does not have yet, so the change covers that path too.
 */
export const communicationSamples: Samples = {
  [COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS]: sample(
    campaignSchema,
    {
      name: "Send App Signin Link",
      isSystem: true,
      everyone: false,
      messageCategory: "auth-link-message",
      modalities: ["email"],
      longFormContent: { subject: "Sign in Link", content: "<mj-text>Welcome</mj-text>" },
      shortFormContent: { subject: "Sign in Link", content: "Use this link" },
      contentLayoutId: ID,
      schedule: { repeats: "Weekly", frequency: 1, weekDays: ["Monday"], startDate: STAMPS.createdAt },
      audienceList: [ID],
      userData: { [ID]: { magicSigninLink: "https://app.example/?authToken=a" } },
      notificationData: {
        type: "encoded-route",
        route: { type: "CUSTOM_URL", customUrl: "{{app_auth_url}}" },
      },
      status: "queued",
      ...owned,
    },
    { $set: { status: "completed", lastRanAt: STAMPS.updatedAt, lastRunId: ID } },
  ),
  [COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUNS]: sample(
    campaignRunSchema,
    { campaignId: ID, startedAt: STAMPS.createdAt, total: 2, sent: 1, delivered: 0, ...owned },
    { $push: { "externalReferences.pushNotificationIds": "a" }, $set: { sent: 2 } },
  ),
  [COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS]: sample(
    campaignRunLogSchema,
    {
      campaignRunId: ID,
      profileId: ID,
      emailAddress: "ada@example.org",
      emailSent: true,
      sentEmailContent: { subject: "Sign in Link", content: "<p>Welcome</p>" },
      communityId: ID,
    },
    { $set: { completedAt: STAMPS.updatedAt }, $push: { errors: "SEND:\n\nboom" } },
  ),
  [COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS]: sample(
    contentLayoutSchema,
    { name: "Standard Campaign", content: "<mjml></mjml>", ...owned },
    { $set: { content: "<mjml><mj-body></mj-body></mjml>" } },
  ),
};
