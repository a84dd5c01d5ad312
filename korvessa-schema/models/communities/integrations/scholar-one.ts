import { credential, flag, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const ScholarOneIntegrationSchema = schema({
  username: text,
  password: credential,
  siteName: text,
  ignoreLeftZeros: flag,
});
