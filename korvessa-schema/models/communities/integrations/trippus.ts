import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const TrippusIntegrationSchema = schema({
  secretKey: credential,
});
