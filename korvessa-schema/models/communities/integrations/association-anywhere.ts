/*
 * Sign-in and event for Association Anywhere, extended with the shared import fields. The password
 * is required. With the default chunk size of 50, 120 people would take three requests.
 */
import { requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";

export const AssociationAnywhereIntegrationSchema = schema({
  username: String,
  password: requiredCredential,
  eventId: String,
  /** How many people one request asks for. */
  customerIdsChunkSize: { type: Number, defaultValue: 50 },
}).extend(IntegrationBase);
