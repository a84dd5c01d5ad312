/*
 * Three secrets belong here: client secret, authentication key and password. Each may be missing,
 * and the schema accepts any combination.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const NimbleAMSIntegrationSchema = schema({
  baseUrl: text,
  clientId: text,
  clientSecret: credential,
  authenticationKey: credential,
  eventId: text,
  username: text,
  password: credential,
});
