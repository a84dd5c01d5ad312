import { schema } from "korvessa-platform/schema/schema";

/** Extends the settings of outside systems that can also hear of changes here. */
export const IntegrationBase = schema({ isWebhookEnabled: { type: Boolean, optional: true } });
