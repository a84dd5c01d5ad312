/*
 * Settings for MCI: a client id, an event name and an optional sign-in.
 */
import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const MciIntegrationSchema = schema({
  clientId: text,
  eventName: text,
  userName: text,
  password: credential,
});
