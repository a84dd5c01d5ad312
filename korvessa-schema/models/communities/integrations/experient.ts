/*
 * Settings for Experient: a sign-in with an optional secret password, and a show code.
 */
import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const ExperientIntegrationSchema = schema({
  username: text,
  password: credential,
  showCode: text,
});
