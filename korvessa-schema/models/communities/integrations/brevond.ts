/*
 * Settings for BREVOND: an endpoint, an API name and a secret key that may be missing.
 */
import { credential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const BREVONDSchema = schema({
  restEndpoint: text,
  authenticationKey: credential,
  apiName: text,
});
