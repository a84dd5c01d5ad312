/*
 * A single API key, secret and required, without the shared import fields.
 */
import { requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";

export const CadmiumSILVENTIntegrationSchema = schema({
  apiKey: requiredCredential,
});
