/*
 * Key, client and meeting must be given. The custom columns are optional, and each set is one
 * text, not a list.
 */
import { requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const ProtechIntegrationSchema = schema({
  apiKey: requiredCredential,
  clientId: String,
  meetingCode: String,
  eventRegistrationCustomColumns: text,
  contactCustomColumns: text,
  accountCustomColumns: text,
});
