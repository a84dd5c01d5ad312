import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const NimbleAMSIntegrationSchema = schema({
  baseUrl: text,
  clientId: text,
  clientSecret: credential,
  authenticationKey: credential,
  eventId: text,
  username: text,
  password: credential,
});
