/*
 * Describes the `cadmiumFeedSettings` of a feed, which are refused when `eventWebsite` is missing.
 */
import { requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";

const cadmiumFeedSettingsSchema = schema({ eventWebsite: String, apiKey: requiredCredential });

export default cadmiumFeedSettingsSchema;
