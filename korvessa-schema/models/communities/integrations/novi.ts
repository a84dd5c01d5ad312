/*
 * Settings for Novi: an address, an event and an optional secret key.
 */
import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const NoviIntegrationSchema = schema({
  baseUrl: text,
  apiKey: credential,
  eventId: text,
});
