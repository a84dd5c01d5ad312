import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import IntegrationBase from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-schema/schema";

export const On24IntegrationSchema = schema({
  clientId: text,
  accessTokenKey: credential,
  accessTokenSecret: credential,
}).extend(IntegrationBase);
