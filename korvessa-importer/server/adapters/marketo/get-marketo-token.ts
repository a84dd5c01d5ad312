import { fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { grantedToken, liesAhead } from "korvessa-importer/server/adapters/common/kept-token";
import moment from "korvessa-utilities/common/dates";
import { memberOf } from "korvessa-utilities/common/operation";

export type MarketoClient = Readonly<Record<"identityEndpoint" | "clientId" | "clientSecret", string>>;
export type MarketoToken = Readonly<{
  accessToken?: string | undefined;
  tokenExpireDate?: string | undefined;
}>;

/** In seconds: a token is not used so shortly before its end. */
const MARGIN = 10;

/** The given token while it is valid, else a new one. The caller keeps it. */
export async function getMarketoToken({
  identityEndpoint,
  clientId,
  clientSecret,
  accessToken,
  tokenExpireDate,
}: MarketoClient & MarketoToken): Promise<MarketoToken & Readonly<{ accessToken: string }>> {
  if (accessToken && liesAhead(tokenExpireDate)) return { accessToken, tokenExpireDate };
  const answer = await fetchJson({
    url: `${identityEndpoint}/oauth/token`,
    qs: { client_id: clientId, client_secret: clientSecret, grant_type: "client_credentials" },
  });
  const seconds = Number(memberOf(answer, "expires_in"));
  return {
    accessToken: grantedToken(answer),
    tokenExpireDate: seconds
      ? moment
          .utc()
          .add(seconds - MARGIN, "seconds")
          .format()
      : undefined,
  };
}
