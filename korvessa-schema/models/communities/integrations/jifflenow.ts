/*
 * Client credentials and the shared import fields around a spread of grantedToken, so a token
 * field added there appears here too. Coming last, the spread wins over an equal name.
 */
import { credential, grantedToken } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const JifflenowIntegrationSchema = schema({
  companySystemName: text,
  eventSystemName: text,
  integrationUser: text,
  clientId: text,
  clientSecret: credential,
  ...grantedToken,
}).extend(IntegrationBase);
