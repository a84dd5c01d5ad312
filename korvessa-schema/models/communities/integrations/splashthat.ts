import { credential, date, list, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const SplashThatIntegrationSchema = schema({
  accessToken: credential,
  tokenType: text,
  expiresIn: text,
  refreshToken: credential,
  scope: text,
  createdAt: text,
  eventList: list,
  "eventList.$": schema({ eventId: text, title: text, startsAt: date }),
});
