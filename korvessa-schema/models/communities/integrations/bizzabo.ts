/*
 * Settings for Bizzabo: a list of events with id and name.
 */
import { schema } from "korvessa-platform/schema/schema";
import { list, text } from "korvessa-schema/types/optional";

export const BizzaboIntegrationSchema = schema({
  eventList: list,
  "eventList.$": schema({ id: text, name: text }),
});
