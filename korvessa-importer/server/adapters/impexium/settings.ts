/*
 * Extends the integration's schema with the address and the sign-in values, all texts, that the
 * Impexium adapters need.
 */
import { ImpexiumIntegrationSchema } from "korvessa-schema/models/communities/integrations/impexium";
import { schema } from "korvessa-platform/schema/schema";

export const impexiumSettings = ImpexiumIntegrationSchema.extend(
  schema({
    baseUrl: String,
    email: String,
    password: String,
    appName: String,
    appKey: String,
    appId: String,
    appPassword: String,
  }),
);
