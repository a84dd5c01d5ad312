import { fetchApi } from "korvessa-importer/server/adapters/socious/get-socious-api";
import { getEpochSeconds } from "korvessa-importer/server/adapters/socious/get-socious-signature";
import type { Fields } from "korvessa-platform/ejson";
import { SociousIntegrationSchema } from "korvessa-schema/models/communities/integrations/socious";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";

export const eventSettings = SociousIntegrationSchema.extend(
  schema({ baseUrl: String, apiKey: String, apiSecret: String, eventId: String }),
);

const DAY = 24 * 60 * 60 * 1000;

/** The service takes the age of changes in days. */
export const windowSince = (
  afterDate: Date | string | undefined,
): Readonly<{ updated: number | undefined }> => ({
  updated: afterDate ? Math.floor((Date.now() - new Date(afterDate).getTime()) / DAY) + 1 : undefined,
});

/** What the event's address answers of one kind. */
export const fetchOfEvent = (
  { baseUrl, apiKey, apiSecret, eventId }: DocumentOf<typeof eventSettings>,
  action: string,
  afterDate: Date | string | undefined,
): Promise<Fields[]> =>
  fetchApi(
    { baseUrl, apiKey, apiSecret, action, id: eventId, idName: "eventid", timestamp: getEpochSeconds() },
    windowSince(afterDate),
  );
