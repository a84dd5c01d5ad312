/*
 * Writes one record to Salesforce over its REST interface: creates it, changes it or removes it.
 * executeSync is the way in. It hands removals to remove, which wraps whatever goes wrong in one
 * error with details, and sends the rest itself. Both rely on send, which opens the community's
 * instance, makes the request and returns the parsed answer, or undefined when the body is empty.
 * A refusal that comes with an explanation is returned, not thrown, so the callers have to look
 * for an error code in the answer.
 */
import { isUnread, StatusError } from "korvessa-importer/server/adapters/common/patience";
import { request } from "korvessa-importer/server/adapters/common/request";
import { REST_PATH } from "korvessa-importer/server/adapters/salesforce/constants";
import {
  openInstance,
  type SalesforceCommunity,
} from "korvessa-importer/server/adapters/salesforce/salesforce-token";
import { reasonOf } from "korvessa-importer/server/webhooks/webhook-log";
import type { Fields } from "korvessa-platform/ejson";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

type Sync = Readonly<{
  /** The fields to write. */
  object?: Readonly<Fields>;
  community: SalesforceCommunity;
  /** The kind of record, by its API name. */
  apiName: string;
  /** Without it a record is created. */
  id?: string | undefined;
  isRemoval?: boolean;
}>;

/** A list of errors comes where an object is expected. */
const errorIn = (answer: unknown, name: "errorCode" | "message"): string | undefined =>
  textOf(Array.isArray(answer) ? answer[0] : answer, name);

/**
 * The method follows from two values: isRemoval gives DELETE whatever else is set, an id gives
 * PATCH, and no id gives POST to a path that ends in a slash. A removal has no body.
 */
async function send({ object, community, apiName, id = "", isRemoval = false }: Sync): Promise<unknown> {
  const { instanceUrl, headers } = await openInstance(community);
  const { status, statusText, bytes } = await request(
    {
      url: `${instanceUrl}${REST_PATH}/sobjects/${encodeURIComponent(apiName)}/${encodeURIComponent(id)}`,
      headers,
      ...(!isRemoval && { body: JSON.stringify(object) }),
    },
    isRemoval ? "DELETE" : id ? "PATCH" : "POST",
  );
  const refusal = new StatusError(status, `Received status ${status} - ${statusText}`);
  // Thrown before the body is parsed, so that a body that is not JSON cannot hide the status
  // behind a syntax error.
  if (isUnread(status)) throw refusal;
  const answer: unknown = bytes.length > 0 ? JSON.parse(bytes.toString()) : undefined;
  // Status 400 with an error list passes on to the caller, which reports its code. Status 404 with
  // an empty body throws here, and so does a failed removal whose answer has no errorCode. An
  // empty 204 passes as undefined.
  const isUnexplained = answer === undefined || (isRemoval && !errorIn(answer, "errorCode"));
  if (isUnexplained && (status < 200 || status > 299)) throw refusal;
  return answer;
}

async function remove(given: Sync): Promise<void> {
  try {
    const answer = await send(given);
    if (errorIn(answer, "errorCode")) throw new Error(errorIn(answer, "message"));
  } catch (error) {
    const { apiName, id, community } = given;
    const details = { reason: reasonOf(error), apiName, id, communityId: community._id };
    throw Object.assign(new Error("[WEBHOOK] Salesforce removal sync failed", { cause: error }), details);
  }
}

/** Creates, changes or removes a record. Answers the id of a new one. */
export async function executeSync(given: Sync): Promise<string | undefined> {
  if (given.isRemoval) {
    await remove(given);
    return undefined;
  }
  const answer = await send(given);
  // Salesforce answers a successful change with an empty body, so undefined means done and there
  // is no new id to return.
  if (answer === undefined) return undefined;
  const errorCode = errorIn(answer, "errorCode");
  if (errorCode) throw new Error(errorCode);
  if (memberOf(answer, "success") === true) return textOf(answer, "id");
  throw new Error("Unknown option, check logs.");
}
