import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const SociousIntegrationSchema = schema({
  baseUrl: text,
  apiKey: credential,
  apiSecret: credential,
  eventId: text,
  /** People come from an address of their own. */
  userBaseUrl: text,
  userApiSecret: credential,
});
