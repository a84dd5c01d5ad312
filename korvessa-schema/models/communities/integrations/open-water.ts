/*
 * Both keys are required secrets. The program may be left out, and the settings are still valid.
 */
import { requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const OpenWaterIntegrationSchema = schema({
  clientKey: requiredCredential,
  apiKey: requiredCredential,
  programId: text,
});
