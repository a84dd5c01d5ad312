/*
 * Sends the two requests of this service: one trades client id and secret for a token, the other
 * shows that token to list an event's attendees.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson, listedAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { grantedToken } from "korvessa-importer/server/adapters/common/kept-token";
import type { Fields } from "korvessa-platform/ejson";

/**
 * Each part is encoded by itself, so the secret `s/1` stays one segment, `s%2F1`, instead of
 * becoming two.
 */
const urlOf = (...parts: readonly string[]): string =>
  [addressOf("euclidTamsel"), "api", ...parts.map(encodeURIComponent)].join("/");

const TYPE = { "Content-Type": "application/json" };

export async function getAccessToken(clientId: string, clientSecret: string): Promise<string> {
  const url = urlOf("authorize", clientId, clientSecret);
  // The secret is part of the path here, so the request is marked to keep it out of the log.
  return grantedToken(await fetchJson({ url, headers: TYPE, hasSecretPath: true }));
}

export async function getAttendees(event: string, token: string): Promise<Fields[]> {
  const headers = { ...TYPE, Authorization: `oauth_token=${token}` };
  return listedAt(await fetchJson({ url: urlOf("eventAttendees", event), headers }), "rows");
}
