/*
 * Settings for AiEvolution: a website, the event type and activity ids, and a key marked as a
 * secret.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const AiEvolutionIntegrationSchema = schema({
  eventWebsite: text,
  apiKey: credential,
  eventTypeID: text,
  activityID: text,
});
