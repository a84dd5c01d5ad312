/*
 * Finds the Salesforce events of a community and stores them with its connection.
 * `updateSalesforceEvents` loads the community and passes it to `getSalesforceEvents`, which
 * renews the token and runs the event fetcher of the connector. `requestSalesforceEvents` turns
 * the records of a query into sorted pairs of id and name.
 */
import { getIntegrationBySlug } from "korvessa-importer/constants/feed-data-source";
import { executeQuery } from "korvessa-importer/server/adapters/salesforce/salesforce-execute-query";
import {
  connectionIn,
  getSalesforceAccessToken,
  type SalesforceCommunity,
} from "korvessa-importer/server/adapters/salesforce/salesforce-token";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { toString } from "korvessa-vendor/lodash";

export type SalesforceEvent = Readonly<{ eventId: string; eventName: string }>;

/**
 * Compares character codes and not the rules of a language, so the order does not depend on the
 * server's locale: "Zoo" comes before "apple".
 */
const byCharacters = (one: string, other: string): number => (one < other ? -1 : one > other ? 1 : 0);

/** The events that a query for `Id` and `Name` finds, in the order of their names. */
export async function requestSalesforceEvents({
  community,
  query,
}: Readonly<{ community: SalesforceCommunity; query: string }>): Promise<SalesforceEvent[]> {
  const records = await executeQuery(query, community);
  return records
    .map(({ Id, Name }) => ({ eventId: toString(Id), eventName: toString(Name) }))
    .toSorted((one, other) => byCharacters(one.eventName, other.eventName));
}

/** The events among which an administrator of the community chooses; nothing when its connector lists none. */
export async function getSalesforceEvents(community: SalesforceCommunity): Promise<unknown> {
  // This throws when the connection is missing or incomplete, before a token is asked for.
  const { connectorName } = connectionIn(community);
  const integration = getIntegrationBySlug(connectorName);
  // Without a fetcher the optional call skips its argument too, so no token is renewed in vain.
  return integration?.eventFetcher?.({ community: await getSalesforceAccessToken(community) });
}

/** Keeps that list with the community's connection. */
export async function updateSalesforceEvents(selector: Selector): Promise<void> {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const community = communities.findOne(selector);
  if (!community) return;
  const eventsList = await getSalesforceEvents(community);
  // Undefined means that there was no list to fetch, and the stored one stays. An empty list is a
  // result and replaces it.
  if (eventsList === undefined) return;
  communities.update(
    community._id,
    { $set: { "salesforceIntegration.eventsList": eventsList } },
    { noHooks: true },
  );
}
