import { addressOf } from "korvessa-importer/server/adapters/common/address";
import {
  type FetchOptions,
  fetchJson,
} from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { grantedToken, keepWithCommunity } from "korvessa-importer/server/adapters/common/kept-token";
import type { HubspotIntegrationSchema } from "korvessa-schema/models/communities/integrations/hubspot";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";

/** The community's connection, with readable secrets. Its times are seconds. */
export type HubspotConnection = DocumentOf<typeof HubspotIntegrationSchema>;

/** In seconds. A token that ends sooner is renewed first. */
const SHORTEST_LIFE = 60;

export const hubspotAddress = (): string => addressOf("hubspot", "https://api.hubapi.com");

const getEpochSeconds = (): number => Math.floor(Date.now() / 1000);

async function renewToken(
  communityId: string,
  { clientId, clientSecret, refreshToken }: HubspotConnection,
): Promise<string> {
  const createdAt = String(getEpochSeconds());
  const answer = await fetchJson(
    {
      url: `${hubspotAddress()}/oauth/v1/token`,
      form: {
        grant_type: "refresh_token",
        client_id: clientId,
        client_secret: clientSecret,
        refresh_token: refreshToken,
      },
      communityId,
    },
    "POST",
  );
  const accessToken = grantedToken(answer);
  keepWithCommunity({ _id: communityId }, INTEGRATION_FIELDS.HUBSPOT, {
    accessToken,
    refreshToken: textOf(answer, "refresh_token"),
    expiresIn: String(Number(memberOf(answer, "expires_in")) || 0),
    createdAt,
  });
  return accessToken;
}

/** What the service answers to a request in the community's name. A token that has ended is renewed and kept. */
export async function authenticatedRequest(
  communityId: string,
  connection: HubspotConnection,
  options: FetchOptions,
): Promise<unknown> {
  const { accessToken, createdAt, expiresIn } = connection;
  const isFresh = Number(createdAt) + Number(expiresIn) - getEpochSeconds() > SHORTEST_LIFE;
  const token = accessToken && isFresh ? accessToken : await renewToken(communityId, connection);
  return fetchJson({
    ...options,
    headers: { ...options.headers, Authorization: `Bearer ${token}` },
    communityId,
  });
}
