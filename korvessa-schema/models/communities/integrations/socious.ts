import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const SociousIntegrationSchema = schema({
  baseUrl: text,
  apiKey: credential,
  apiSecret: credential,
  eventId: text,
  /** People come from an address of their own. */
  userBaseUrl: text,
  userApiSecret: credential,
});
