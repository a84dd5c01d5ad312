import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const StreampointIntegrationSchema = schema({
  accessToken: credential,
  demographicsUniqueIds: text,
});
