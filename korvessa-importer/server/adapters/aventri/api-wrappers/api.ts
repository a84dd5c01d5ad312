import { addressOf } from "korvessa-importer/server/adapters/common/address";
import {
  fetchJson,
  type FetchOptions,
  recordsAt,
} from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { readByOffset } from "korvessa-importer/server/adapters/common/read-by-offset";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import type { AventriIntegrationSchema } from "korvessa-schema/models/communities/integrations/aventri";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

export type AventriSettings = DocumentOf<typeof AventriIntegrationSchema>;

const PAGE_SIZE = 100;
const TRIAL_SIZE = 5;

/** Where a call of the service stands. */
export const urlOf = (path: string): string =>
  `${addressOf("aventri", "https://www.eiseverywhere.com")}/api/v2/${path}`;

/** The token is no longer good: it lasts for a while only. */
class TokenError extends ImporterError {}

/** The service answers its errors as if they were results. */
async function call(path: string, options: Omit<FetchOptions, "url">, method?: string): Promise<unknown> {
  const response = await fetchJson({ ...options, url: urlOf(path) }, method);
  const error = memberOf(response, "error");
  if (!error) return response;
  const Refusal = memberOf(error, "accesstoken") ? TokenError : ImporterError;
  const title = "Aventri has refused the request";
  throw new Refusal(
    title,
    `${title}: ${typeof error === "string" ? error : Object.values(error).join(", ")}`,
  );
}

async function getAccessToken({ accountId, accountKey }: AventriSettings): Promise<string> {
  const answer = await call("global/authorize.json", { qs: { accountid: accountId, key: accountKey } });
  const token = textOf(answer, "accesstoken");
  if (!token) throw new ImporterError("Not Connected", "Aventri has given no access token");
  return token;
}

/** What a call answers, and the token for further ones. Without a good one it gets one first. */
export async function authorizedRequest(
  settings: AventriSettings,
  token: string | undefined,
  path: string,
  { qs }: Pick<FetchOptions, "qs">,
  method = "GET",
  communityId?: string,
): Promise<Readonly<{ response: unknown; token: string }>> {
  const accesstoken = token ?? (await getAccessToken(settings));
  const options = { qs: { ...qs, accesstoken }, ...(communityId && { communityId }) };
  try {
    return { response: await call(path, options, method), token: accesstoken };
  } catch (error) {
    if (token === undefined || !(error instanceof TokenError)) throw error;
    return authorizedRequest(settings, undefined, path, { qs }, method, communityId);
  }
}

/** All items of one of the event's lists that have changed since then. */
export async function paginatedRequest(
  settings: AventriSettings,
  listName: "Attendees" | "Sessions" | "Speakers",
  since: Date | string,
  isTest: boolean,
): Promise<Readonly<{ objects: Fields[]; token: string | undefined }>> {
  const size = isTest ? TRIAL_SIZE : PAGE_SIZE;
  let token: string | undefined;
  const objects = await readByOffset({
    async read(offset) {
      const qs = {
        eventid: settings.eventId,
        "lastmodified-gt": moment(since).utc().format("YYYY-MM-DD HH:mm:ss"),
        limit: size,
        offset,
      };
      const answer = await authorizedRequest(settings, token, `ereg/list${listName}.json`, { qs });
      token = answer.token;
      return recordsAt(answer, "response");
    },
    size,
    isTest,
  });
  return { objects, token };
}
