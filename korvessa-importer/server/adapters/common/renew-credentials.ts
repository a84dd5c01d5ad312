/*
 * Trades a connection's refresh token for a new access token and stores what was granted with the
 * community. A failed request or an answer without a token throws before anything is stored.
 */
import { fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { getEpochSeconds } from "korvessa-importer/server/adapters/common/epoch-seconds";
import { grantedToken, keepWithCommunity } from "korvessa-importer/server/adapters/common/kept-token";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { IntegrationField } from "korvessa-utilities/constants/data-feeds";

/** Their times are seconds. */
type Credentials = Readonly<{
  accessToken: string;
  refreshToken?: string;
  createdAt: string;
  expiresIn: string;
}>;

/** Renews the credentials of a community's connection as OAuth 2.0 has it, and keeps them. */
export async function renewCredentials({
  communityId,
  url,
  field,
  connection: { clientId, clientSecret, refreshToken },
}: Readonly<{
  communityId: string;
  url: string;
  field: IntegrationField;
  connection: Readonly<{
    clientId?: string | undefined;
    clientSecret?: string | undefined;
    refreshToken?: string | undefined;
  }>;
}>): Promise<Credentials> {
  // Taken before the request, so the wait for the answer cannot make the token seem to last longer
  // than it does.
  const createdAt = String(getEpochSeconds());
  const form = {
    grant_type: "refresh_token",
    client_id: clientId,
    client_secret: clientSecret,
    refresh_token: refreshToken,
  };
  const answer = await fetchJson({ url, form, communityId }, "POST");
  const newRefreshToken = textOf(answer, "refresh_token");
  // An expires_in of 3600 becomes "3600"; a missing or unreadable one becomes "0".
  const granted = {
    accessToken: grantedToken(answer),
    expiresIn: String(Number(memberOf(answer, "expires_in")) || 0),
    createdAt,
    ...(newRefreshToken && { refreshToken: newRefreshToken }),
  };
  // Sets only the names in granted: when the answer brings no new refresh token, the stored one
  // stays.
  keepWithCommunity({ _id: communityId }, field, granted);
  return granted;
}
