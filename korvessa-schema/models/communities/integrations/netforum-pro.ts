/*
 * Sign-in, token and a list of events known by eventKey. These names recur in the Netforum
 * settings, which are a separate schema.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { list, text } from "korvessa-schema/types/optional";

export const NetforumProIntegrationSchema = schema({
  baseURL: text,
  username: text,
  password: credential,
  selectedEventKey: text,
  token: credential,
  eventsList: list,
  "eventsList.$": schema({ eventKey: text, eventTitle: text }),
});
