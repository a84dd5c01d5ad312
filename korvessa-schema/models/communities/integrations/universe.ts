/*
 * Token fields from grantedToken, a scope and a list of events. Start and end are text beside a
 * time zone code, unlike the SplashThat list.
 */
import { grantedToken } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { list, text } from "korvessa-schema/types/optional";

export const UniverseIntegrationSchema = schema({
  ...grantedToken,
  scope: text,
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
