/*
 * Provides the access token for MemberClicks requests and spares a sign-in while the kept one is
 * valid. The token is read from the community's integration; if it is missing or has run out, the
 * client and user credentials are exchanged for another, which is stored before it is returned.
 * The next call finds it only if it is given a community read after that.
 */
import { fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import type { FeedCommunity } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  grantedToken,
  inSeconds,
  keepWithCommunity,
  liesAhead,
} from "korvessa-importer/server/adapters/common/kept-token";
import { HEADERS, organizationAddress } from "korvessa-importer/server/adapters/memberclicks/api";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";

type Access = Readonly<
  { community: FeedCommunity } & Record<
    "organizationId" | "clientId" | "clientSecret" | "username" | "password",
    string
  >
>;

/** The token that the community keeps, while it is valid, else a new one, which is kept in its place. */
export async function getMemberclicksValidToken({
  community,
  organizationId,
  clientId,
  clientSecret,
  username,
  password,
}: Access): Promise<string> {
  // A community that has no integration yet gives an empty object, so the code goes on to sign in.
  const { accessToken, expiresAt } = decryptAll(community.memberclicksIntegration ?? {});
  if (accessToken && liesAhead(expiresAt)) return accessToken;

  // The client signs in by the Basic scheme: its id and secret, joined by a colon, are encoded in
  // Base64, so "id" and "s" are sent as "aWQ6cw==". The user's name and password go as parameters.
  const answer = await fetchJson(
    {
      url: `${organizationAddress(organizationId)}/oauth/v1/token`,
      headers: {
        ...HEADERS,
        "Content-Type": "application/x-www-form-urlencoded",
        Authorization: `Basic ${Buffer.from(`${clientId}:${clientSecret}`).toString("base64")}`,
      },
      qs: { grant_type: "client_credentials", scope: "read", username, password },
      communityId: community._id,
    },
    "POST",
  );
  // The token is taken out of the answer before anything is kept, so if that throws, the community
  // keeps what it had.
  const granted = {
    accessToken: grantedToken(answer),
    tokenType: textOf(answer, "token_type"),
    refreshToken: textOf(answer, "refresh_token"),
    expiresAt: inSeconds(memberOf(answer, "expires_in")),
  };
  keepWithCommunity(community, INTEGRATION_FIELDS.MEMBERCLICKS, granted);
  return granted.accessToken;
}
