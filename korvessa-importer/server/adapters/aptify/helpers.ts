import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { grantedToken } from "korvessa-importer/server/adapters/common/kept-token";
import { getBodyString } from "korvessa-importer/server/api/methods/data-feeds/helpers";
import { AptifyIntegrationSchema } from "korvessa-schema/models/communities/integrations/aptify";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { memberOf } from "korvessa-utilities/common/operation";

export const aptifySettings = AptifyIntegrationSchema.extend(
  schema({ baseUrl: String, username: String, password: String }),
);
type Settings = DocumentOf<typeof aptifySettings>;

/** The token of a new session. */
export async function getAccessToken({ baseUrl, username, password }: Settings): Promise<string> {
  const answer = await fetchJson(
    {
      url: `${baseUrl}/Authentication/Login/SQLNeedsInputWithContainer`,
      headers: { "Content-Type": "application/x-www-form-urlencoded" },
      body: getBodyString({ username, password }),
    },
    "POST",
  );
  return grantedToken(answer, "TokenId");
}

/** What a data object answers: rows, or several sets of them. */
export async function getData(
  { baseUrl }: Settings,
  token: string,
  dataObject: string,
  params: Readonly<Record<string, string | number>> = {},
): Promise<unknown[]> {
  const answer = await fetchJson({
    url: `${baseUrl}/DataObjects/${dataObject}`,
    headers: { AptifyAuthorization: `SQLNeedsInputWithContainer ${token}`, Accept: "application/json" },
    qs: params,
  });
  const results = memberOf(answer, "results");
  return Array.isArray(results) ? results : [];
}

/** The ids in a column of a set of rows, in order and with repeats. */
export const idsIn = (rows: unknown, column: string): (string | number)[] =>
  recordsAt({ rows }, "rows").flatMap(({ [column]: id }) =>
    typeof id === "string" || typeof id === "number" ? id : [],
  );
