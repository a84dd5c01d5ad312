/*
 * A client id and an access token in two parts, key and secret, both marked as secrets, with the
 * shared import fields.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

export const On24IntegrationSchema = schema({
  clientId: text,
  accessTokenKey: credential,
  accessTokenSecret: credential,
}).extend(IntegrationBase);
