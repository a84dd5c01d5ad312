import { addressOf } from "korvessa-importer/server/adapters/common/address";
import {
  type FetchOptions,
  fetchJson,
} from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { getEpochSeconds } from "korvessa-importer/server/adapters/common/epoch-seconds";
import { renewCredentials } from "korvessa-importer/server/adapters/common/renew-credentials";
import type { HubspotIntegrationSchema } from "korvessa-schema/models/communities/integrations/hubspot";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";

/** The community's connection, with readable secrets. Its times are seconds. */
export type HubspotConnection = DocumentOf<typeof HubspotIntegrationSchema>;

/** In seconds. A token that ends sooner is renewed first. */
const SHORTEST_LIFE = 60;

export const hubspotAddress = (): string => addressOf("hubspot", "https://api.hubapi.com");

/** What the service answers to a request in the community's name. A token that has ended is renewed and kept. */
export async function authenticatedRequest(
  communityId: string,
  connection: HubspotConnection,
  options: FetchOptions,
): Promise<unknown> {
  const { accessToken, createdAt, expiresIn } = connection;
  const isFresh = Number(createdAt) + Number(expiresIn) - getEpochSeconds() > SHORTEST_LIFE;
  const url = `${hubspotAddress()}/oauth/v1/token`;
  const token =
    accessToken && isFresh
      ? accessToken
      : (await renewCredentials({ communityId, url, field: INTEGRATION_FIELDS.HUBSPOT, connection }))
          .accessToken;
  return fetchJson({
    ...options,
    headers: { ...options.headers, Authorization: `Bearer ${token}` },
    communityId,
  });
}
