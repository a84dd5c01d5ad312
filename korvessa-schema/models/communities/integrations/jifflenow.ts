import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import IntegrationBase from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-schema/schema";

export const JifflenowIntegrationSchema = schema({
  companySystemName: text,
  eventSystemName: text,
  integrationUser: text,
  clientId: text,
  clientSecret: credential,
  accessToken: credential,
  tokenType: text,
  expiresIn: text,
  refreshToken: credential,
  createdAt: text,
}).extend(IntegrationBase);
