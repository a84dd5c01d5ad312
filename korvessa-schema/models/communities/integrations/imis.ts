/*
 * A sign-in, the token that goes with it, and the events to choose from. Expiry is text under
 * expiresAt, not under expiresIn as in grantedToken.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { list, text } from "korvessa-schema/types/optional";

export const ImisIntegrationSchema = schema({
  baseUrl: text,
  username: text,
  password: credential,
  accessToken: credential,
  tokenType: text,
  expiresAt: text,
  scope: text,
  createdAt: text,
  eventsList: list,
  "eventsList.$": schema({ id: text, name: text }),
  selectedEvent: text,
  queryPath: text,
});
