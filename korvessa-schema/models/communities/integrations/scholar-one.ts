/*
 * An optional sign-in and site name, with a flag about zeros at the left. Nothing here is
 * required.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { flag, text } from "korvessa-schema/types/optional";

export const ScholarOneIntegrationSchema = schema({
  username: text,
  password: credential,
  siteName: text,
  ignoreLeftZeros: flag,
});
