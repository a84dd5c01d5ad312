/*
 * Token fields from grantedToken, a scope and a list of events. An event's start is a date here.
 */
import { grantedToken } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { date, list, text } from "korvessa-schema/types/optional";

export const SplashThatIntegrationSchema = schema({
  ...grantedToken,
  scope: text,
  eventList: list,
  "eventList.$": schema({ eventId: text, title: text, startsAt: date }),
});
