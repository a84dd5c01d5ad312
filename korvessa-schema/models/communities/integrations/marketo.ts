/*
 * One schema serves both marketoBolvaneIntegration and marketoFennarokIntegration in the index, so
 * a change here reaches both. The client and both endpoints are required; the token is optional,
 * with its expiry kept as text.
 */
import { credential, requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const MarketoIntegrationSchema = schema({
  clientId: String,
  clientSecret: requiredCredential,
  restEndpoint: String,
  identityEndpoint: String,
  accessToken: credential,
  tokenExpireDate: text,
  /** Where the programs lie that make the agenda. */
  folderNames: text,
  fields: text,
}).extend(IntegrationBase);
