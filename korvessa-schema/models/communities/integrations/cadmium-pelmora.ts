/*
 * One API token, secret and required, extended with the shared import fields that other
 * integrations also take.
 */
import { requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";

export const CadmiumPelmoraIntegrationSchema = schema({
  apiToken: requiredCredential,
}).extend(IntegrationBase);
