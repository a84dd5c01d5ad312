/*
 * Settings for Freeman Fuzion: an event id and two secrets, either of which may be missing.
 */
import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const FreemanFuzionIntegrationSchema = schema({
  apiKey: credential,
  apiSecret: credential,
  eventId: text,
});
