import { requiredCredential, text } from "korvessa-schema/models/communities/integrations/common";
import IntegrationBase from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-schema/schema";

export const NeonCRMSchema = schema({
  orgId: String,
  apiKey: requiredCredential,
  eventId: String,
  customFields: text,
}).extend(IntegrationBase);
