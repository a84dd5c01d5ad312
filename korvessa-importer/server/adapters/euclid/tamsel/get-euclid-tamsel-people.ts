/*
 * Gets a token, reads the attendees of one event with it, and returns their rows unchanged.
 */
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { getAccessToken, getAttendees } from "korvessa-importer/server/adapters/euclid/tamsel/helpers";
import { EuclidTAMSELIntegrationSchema } from "korvessa-schema/models/communities/integrations/euclid-tamsel";
import { schema } from "korvessa-platform/schema/schema";

const TRIAL_SIZE = 10;

const settingsSchema = EuclidTAMSELIntegrationSchema.extend(
  schema({ clientId: String, clientSecret: String, event: String }),
);

/** The attendees of an event, as the association's own service lists them. */
export const getEuclidTAMSELPeople = dataFetcher(
  settingsSchema,
  async ({ settings: { clientId, clientSecret, event }, isTest }) => {
    const rows = await getAttendees(event, await getAccessToken(clientId, clientSecret));
    // Even a trial asks the service for the whole list; the cut to ten comes afterwards, and a
    // shorter list stays whole.
    return fetched(isTest ? rows.slice(0, TRIAL_SIZE) : rows);
  },
);
