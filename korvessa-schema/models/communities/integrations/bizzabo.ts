import { list, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const BizzaboIntegrationSchema = schema({
  eventList: list,
  "eventList.$": schema({ id: text, name: text }),
});
