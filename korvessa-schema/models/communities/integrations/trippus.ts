/*
 * Settings for Trippus: one secret key, which may be missing.
 */
import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";

export const TrippusIntegrationSchema = schema({
  secretKey: credential,
});
