/*
 * Settings for Personify: an address, a meeting code and an optional sign-in.
 */
import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const PersonifyIntegrationSchema = schema({
  baseUrl: text,
  meetingCode: text,
  username: text,
  password: credential,
});
