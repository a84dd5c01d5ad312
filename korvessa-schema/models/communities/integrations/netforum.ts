/*
 * Holds what the Netforum Pro settings hold, and also names of fields, a table and primary keys.
 * The two primary keys are not marked optional, though the names around them are.
 */
import { credential, list, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const NetforumIntegrationSchema = schema({
  baseURL: text,
  username: text,
  password: credential,
  selectedEventKey: text,
  token: credential,
  registrantFieldsList: text,
  individualFieldsList: text,
  individualPrimaryKey: String,
  organizationFieldsList: text,
  organizationTableName: text,
  organizationPrimaryKey: String,
  eventsList: list,
  "eventsList.$": schema({ eventKey: text, eventTitle: text }),
});
