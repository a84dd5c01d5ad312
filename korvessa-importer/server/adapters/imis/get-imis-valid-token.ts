/*
 * Supplies the token for requests to the site. A kept token is returned without a request while
 * its end lies ahead; otherwise the user name and password are exchanged for a new one. The new
 * token is stored only after it has been found in the answer, so a refused sign-in leaves the
 * stored ones as they were.
 */
import { camelCaseKeys, fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import {
  grantedToken,
  inSeconds,
  keepWithCommunity,
  keepWithJob,
  liesAhead,
} from "korvessa-importer/server/adapters/common/kept-token";
import { debugImis, errorImis } from "korvessa-importer/server/adapters/imis/imis-log";
import { isFields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";

export type ImisAccess = Readonly<{
  communityId: string;
  /** The job that has settings of its own, and with them a copy of the token. */
  importJobId?: string | undefined;
  baseUrl: string;
  username: string;
  password: string;
  accessToken?: string | undefined;
  expiresAt?: string | undefined;
}>;

/** The token that was kept, while it is valid, else a new one, which is kept in its place. */
export async function getImisValidToken(access: ImisAccess): Promise<string> {
  const { communityId, importJobId, baseUrl, username, password, accessToken, expiresAt } = access;
  const isValid = liesAhead(expiresAt);
  debugImis(`Is Token Valid: ${isValid}`);
  // Both are needed: an end that lies ahead is of no use without a token.
  if (isValid && accessToken) return accessToken;

  const answer = await fetchJson(
    {
      url: `${baseUrl}/token`,
      headers: {
        Accept: "application/json",
        "Cache-Control": "no-cache",
        "Content-Type": "application/x-www-form-urlencoded",
      },
      form: { grant_type: "password", scope: "read", username, password },
      communityId,
    },
    "POST",
  );
  // Turns `access_token` into `accessToken`. An answer that is not an object becomes an empty one
  // and is treated as a sign-in without a token.
  const token = camelCaseKeys(isFields(answer) ? answer : {});
  if (!token["accessToken"]) errorImis("Authentication token failed");
  // The answer gives a lifetime in seconds, such as 3600. What is kept is a point in time, which a
  // later call can compare with the clock.
  const granted = {
    accessToken: grantedToken(token, "accessToken"),
    tokenType: textOf(token, "tokenType"),
    expiresAt: inSeconds(token["expiresIn"]),
  };
  keepWithCommunity({ _id: communityId }, INTEGRATION_FIELDS.IMIS, granted);
  if (importJobId) keepWithJob(importJobId, communityId, granted);
  debugImis("Refreshed iMIS authentication token");
  return granted.accessToken;
}
