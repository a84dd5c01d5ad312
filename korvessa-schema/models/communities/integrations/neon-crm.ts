/*
 * Organization, key and event must be given. Of the fields written here only customFields may be
 * missing; IntegrationBase adds the shared ones.
 */
import { requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const NeonCRMSchema = schema({
  orgId: String,
  apiKey: requiredCredential,
  eventId: String,
  customFields: text,
}).extend(IntegrationBase);
