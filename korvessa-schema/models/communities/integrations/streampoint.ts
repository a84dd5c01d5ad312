/*
 * An optional access token, and the demographics ids held in one text, not a list.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const StreampointIntegrationSchema = schema({
  accessToken: credential,
  demographicsUniqueIds: text,
});
