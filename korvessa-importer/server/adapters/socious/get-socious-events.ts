import { eventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { fetchApi } from "korvessa-importer/server/adapters/socious/get-socious-api";
import { getEpochSeconds } from "korvessa-importer/server/adapters/socious/get-socious-signature";
import { SociousIntegrationSchema } from "korvessa-schema/models/communities/integrations/socious";
import { schema } from "korvessa-platform/schema/schema";

const ALL_EVENTS = "0";

const accountSettings = SociousIntegrationSchema.extend(
  schema({ baseUrl: String, apiKey: String, apiSecret: String }),
);

export const getSociousEvents = eventFetcher(
  accountSettings,
  ({ settings: { baseUrl, apiKey, apiSecret } }) =>
    fetchApi(
      { baseUrl, apiKey, apiSecret, action: "events", id: ALL_EVENTS, timestamp: getEpochSeconds() },
      { eventId: ALL_EVENTS },
    ),
);
