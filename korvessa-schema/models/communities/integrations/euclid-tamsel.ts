/*
 * Settings for Euclid TAMSEL: a client id, its optional secret and an event.
 */
import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const EuclidTAMSELIntegrationSchema = schema({
  clientId: text,
  clientSecret: credential,
  event: text,
});
