/*
 * Settings for Aptify: an address and a sign-in whose password is secret.
 */
import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const AptifyIntegrationSchema = schema({
  baseUrl: text,
  username: text,
  password: credential,
});
