/*
 * Makes a call to YourMembership on behalf of a community: takes the access from its connection,
 * turns the values into texts and passes both to callMethod. The syncs for credits and for
 * profiles share it.
 */
import { connectionOf } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  type Call,
  callMethod,
} from "korvessa-importer/server/adapters/yourmembership/api-wrappers/api-utilities";
import type Community from "korvessa-collections/models/communities/community";
import { toString } from "korvessa-vendor/lodash";

/** Sends one call with the community's own access. An element without a value is sent empty. */
export async function callYourMembership(
  community: Community,
  method: string,
  elements: Readonly<Record<string, unknown>>,
  options: Pick<Call, "isUndeclared"> = {},
): Promise<void> {
  const { apiKey = "", saPasscode = "" } = connectionOf(community, "yourmembershipIntegration");
  // Lodash's toString turns null and undefined into an empty text, and 1.5 into "1.5".
  const texts = Object.entries(elements).map(([name, value]) => [name, toString(value)]);
  const call = { ...options, callId: "001", method, elements: Object.fromEntries(texts) } as const;
  await callMethod({ apiKey, saPasscode }, call, `Failed to call ${method}`);
}
