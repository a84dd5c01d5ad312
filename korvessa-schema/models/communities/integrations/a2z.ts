import { list, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const A2ZIntegrationSchema = schema({
  eventList: list,
  "eventList.$": schema({ eventId: text, eventCode: text, eventName: text }),
});
