import { requiredCredential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const OpenWaterIntegrationSchema = schema({
  clientKey: requiredCredential,
  apiKey: requiredCredential,
  programId: text,
});
