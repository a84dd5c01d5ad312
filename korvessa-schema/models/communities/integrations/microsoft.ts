/*
 * Token fields from grantedToken, ids of the account, and events to choose from, extended with the
 * shared import fields. Expiry has two forms: expiresIn is text from the spread, expiresOn is a
 * date.
 */
import { grantedToken } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";
import { date, list, text } from "korvessa-schema/types/optional";

export const MicrosoftIntegrationSchema = schema({
  ...grantedToken,
  expiresOn: date,
  /** The address of the organization's data. */
  resource: text,
  userId: text,
  oid: text,
  tenantId: text,
  eventsList: list,
  "eventsList.$": schema({ id: text, name: text }),
  selectedEvent: text,
}).extend(IntegrationBase);
