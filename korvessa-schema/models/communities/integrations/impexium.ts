/*
 * Credentials for a user and for an app stand side by side, each with a token of its own. All of
 * them may be missing. Events are told apart by eventCode.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { list, text } from "korvessa-schema/types/optional";

export const ImpexiumIntegrationSchema = schema({
  baseUrl: text,
  email: text,
  password: credential,
  appName: text,
  appKey: credential,
  appId: text,
  appPassword: credential,
  eventCode: text,
  appToken: credential,
  userToken: credential,
  selectedEvent: text,
  eventsList: list,
  "eventsList.$": schema({ eventCode: text, eventName: text }),
});
