/*
 * Client and token fields are written out here instead of spread from grantedToken, so a change
 * there does not reach them. propertyTypes is not marked optional.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { flag, text } from "korvessa-schema/types/optional";

export const HubspotIntegrationSchema = schema({
  clientId: text,
  clientSecret: credential,
  accessToken: credential,
  expiresIn: text,
  refreshToken: credential,
  createdAt: text,
  /** The type of each property, by its name. */
  propertyTypes: Object,
  portalId: text,
  importOnlyFormFields: flag,
});
