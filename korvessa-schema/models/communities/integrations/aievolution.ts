import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const AiEvolutionIntegrationSchema = schema({
  eventWebsite: text,
  apiKey: credential,
  eventTypeID: text,
  activityID: text,
});
