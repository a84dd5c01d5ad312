/*
 * User name, password and show code are required, while the access token may be missing until
 * there is one.
 */
import { credential, requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";

export const MapYourShowIntegrationSchema = schema({
  username: String,
  password: requiredCredential,
  showCode: String,
  accessToken: credential,
  tokenExpirationDate: Date,
});
