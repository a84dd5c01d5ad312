/*
 * Gives an access token for a community's connection: the stored one while its expiry lies ahead,
 * otherwise a new one that the login service grants for the refresh token. Each call reads the
 * community again, and each renewal writes its result back there, which is how later calls with an
 * outdated connection object still find the current token. With neither a current token nor a
 * refresh token, the call fails before any request is made.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import {
  grantedToken,
  inSeconds,
  keepWithCommunity,
  liesAhead,
} from "korvessa-importer/server/adapters/common/kept-token";
import {
  MICROSOFT_CLIENT_ID,
  MICROSOFT_CLIENT_SECRET,
} from "korvessa-importer/server/adapters/microsoft/get-microsoft-constants";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import type { MicrosoftIntegrationSchema } from "korvessa-schema/models/communities/integrations/microsoft";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";

export type MicrosoftConnection = DocumentOf<typeof MicrosoftIntegrationSchema>;

/**
 * The connection's token, renewed when it has expired. A feed makes many requests with the connection that it began
 * with, and renewing can replace the refresh token too: so the stored connection counts.
 */
export async function accessTokenOf(communityId: string, given: MicrosoftConnection): Promise<string> {
  const stored = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.microsoftIntegration;
  // The connection passed in serves only when the community has none stored.
  const { accessToken, expiresOn, refreshToken, resource, tenantId } = decryptAll(stored ?? given);
  if (accessToken && liesAhead(expiresOn)) return accessToken;
  if (!refreshToken)
    throw new ImporterError("Not Connected", "The connection has expired, and nothing can renew it");

  const login = addressOf("microsoftLogin", "https://login.microsoftonline.com");
  // An empty or missing tenant falls back to common. Encoding keeps the tenant within one segment
  // of the path, whatever characters it has.
  const answer = await fetchJson(
    {
      url: `${login}/${encodeURIComponent(tenantId || "common")}/oauth2/token`,
      form: {
        grant_type: "refresh_token",
        client_id: MICROSOFT_CLIENT_ID,
        client_secret: MICROSOFT_CLIENT_SECRET,
        refresh_token: refreshToken,
        resource,
      },
      communityId,
    },
    "POST",
  );
  const token = grantedToken(answer);
  // The number may come as text, such as "3600". A missing or unreadable one becomes 0, so that
  // NaN gets into neither expiresIn nor the reckoning of expiresOn.
  const seconds = Number(memberOf(answer, "expires_in")) || 0;
  // Kept before the token is returned, so that the next call finds the new pair and does not
  // present the old refresh token again.
  keepWithCommunity({ _id: communityId }, INTEGRATION_FIELDS.MICROSOFT, {
    accessToken: token,
    tokenType: textOf(answer, "token_type"),
    refreshToken: textOf(answer, "refresh_token"),
    expiresIn: String(seconds),
    expiresOn: new Date(inSeconds(seconds)),
  });
  return token;
}
