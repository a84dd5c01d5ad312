import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import type { Fields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";

const urlOf = (...parts: readonly string[]): string =>
  [addressOf("euclidTamsel"), "api", ...parts.map(encodeURIComponent)].join("/");

const TYPE = { "Content-Type": "application/json" };

/** A refused client gets an empty token, with which the next call is refused. */
export async function getAccessToken(clientId: string, clientSecret: string): Promise<string> {
  const url = urlOf("authorize", clientId, clientSecret);
  return textOf(await fetchJson({ url, headers: TYPE, hasSecretPath: true }), "access_token") ?? "";
}

export async function getAttendees(event: string, token: string): Promise<Fields[]> {
  const headers = { ...TYPE, Authorization: `oauth_token=${token}` };
  return recordsAt(await fetchJson({ url: urlOf("eventAttendees", event), headers }), "rows");
}
