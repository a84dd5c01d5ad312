import { credential, list, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const UniverseIntegrationSchema = schema({
  accessToken: credential,
  tokenType: text,
  expiresIn: text,
  refreshToken: credential,
  scope: text,
  createdAt: text,
  eventList: list,
  "eventList.$": schema({
    eventId: text,
    title: text,
    city: text,
    country: text,
    startsAt: text,
    endsAt: text,
    timezoneCode: text,
    state: text,
  }),
});
