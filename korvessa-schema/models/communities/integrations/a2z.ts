/*
 * Settings for A2Z: a list of events with id, code and name.
 */
import { schema } from "korvessa-platform/schema/schema";
import { list, text } from "korvessa-schema/types/optional";

export const A2ZIntegrationSchema = schema({
  eventList: list,
  "eventList.$": schema({ eventId: text, eventCode: text, eventName: text }),
});
