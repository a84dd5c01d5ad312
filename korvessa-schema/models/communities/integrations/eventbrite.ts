/*
 * An optional token and two lists. An organization in its list needs both id and name, an event
 * may lack either.
 */
import { credential, Event, Organization } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { list } from "korvessa-schema/types/optional";

export const EventbriteIntegrationSchema = schema({
  authToken: credential,
  eventsList: list,
  "eventsList.$": Event,
  organizationsList: list,
  "organizationsList.$": Organization,
});
