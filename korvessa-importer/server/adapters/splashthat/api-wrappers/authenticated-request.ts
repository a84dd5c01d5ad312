import { feedLog } from "korvessa-importer/server/adapters/common/feed-log";
import { type OutgoingRequest, request } from "korvessa-importer/server/adapters/common/request";
import { newestCredentials } from "korvessa-importer/server/adapters/splashthat/api-wrappers/helpers";
import { refreshCredentials } from "korvessa-importer/server/adapters/splashthat/api-wrappers/refresh-credentials";
import {
  type Credentials,
  getEpochSeconds,
} from "korvessa-importer/server/adapters/splashthat/api-wrappers/token-request";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { Logger } from "korvessa-logs/logger";

/** In seconds. Credentials that end sooner are renewed first. */
const SHORTEST_LIFE = 3600;

const NOT_FOUND = 404;
const LOCKED = 423;

const log = feedLog("splash-datafeed");

class Failure extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

const isFresh = ({ createdAt, expiresIn }: Credentials): boolean =>
  Number(createdAt) + Number(expiresIn) - getEpochSeconds() > SHORTEST_LIFE;

async function send(options: OutgoingRequest, method: string, accessToken = ""): Promise<unknown> {
  const headers = { authorization: `Bearer ${accessToken}` };
  const { status, statusText, bytes } = await request({ headers, ...options }, method);
  if (status < 200 || status > 299) throw new Failure(status, `Received status ${status} - ${statusText}`);
  return JSON.parse(bytes.toString());
}

/**
 * What the service answers to a request in the community's name. One that fails is repeated once with new credentials,
 * unless they cannot be the reason.
 */
export async function authenticatedRequest(
  communityId: string,
  given: Credentials,
  options: OutgoingRequest,
  method = "GET",
  isRepeat = false,
): Promise<unknown> {
  const newest = newestCredentials(communityId, given);
  const credentials = isRepeat || isFresh(newest) ? newest : await refreshCredentials(communityId, newest);
  try {
    return await send(options, method, credentials.accessToken);
  } catch (error) {
    const cause = error instanceof Error ? error : new Error(String(error));
    const status = cause instanceof Failure ? cause.status : 400;
    log.error(cause.message, { status });
    if (status === LOCKED) throw new ImporterError("Authentication Lock", cause.message, cause);
    if (status === NOT_FOUND || isRepeat) throw new ImporterError("Connection Error", cause.message, cause);
  }
  Logger.warn("[splash-datafeed] Attempting to refresh token after failure.");
  const renewed = await refreshCredentials(communityId, credentials);
  return authenticatedRequest(communityId, renewed, options, method, true);
}
