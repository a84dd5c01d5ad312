import {
  credential,
  Event,
  list,
  Organization,
} from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const EventbriteIntegrationSchema = schema({
  authToken: credential,
  eventsList: list,
  "eventsList.$": Event,
  organizationsList: list,
  "organizationsList.$": Organization,
});
