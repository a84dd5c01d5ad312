/*
 * Describes which event a feed reads, by a required id and an optional name, plus the webhook
 * switch of `IntegrationBase`.
 */
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";

const eventbriteFeedSettingsSchema = schema({
  eventId: String,
  eventName: { type: String, optional: true },
}).extend(IntegrationBase);

export default eventbriteFeedSettingsSchema;
