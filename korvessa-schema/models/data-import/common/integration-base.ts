import { schema } from "korvessa-schema/schema";

/** Extends the settings of outside systems that can also hear of changes here. */
export const IntegrationBase = schema({ isWebhookEnabled: { type: Boolean, optional: true } });

export default IntegrationBase;
