import { fetchJson, listedAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import type { FeedCommunity } from "korvessa-importer/server/adapters/common/data-fetcher";
import { followPages } from "korvessa-importer/server/adapters/common/follow-pages";
import { encodePairs } from "korvessa-importer/server/adapters/common/request";
import {
  accessTokenOf,
  type MicrosoftConnection,
} from "korvessa-importer/server/adapters/microsoft/api-wrappers/access-token";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";

type Access = Readonly<{ communityId: string; microsoftIntegration: MicrosoftConnection }>;

const FORMATTED = "OData.Community.Display.V1.FormattedValue";
/** The field of every entity set that names the event of a row. */
const EVENT = "_ams_eventid_value";
const GUID = /^[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}$/i;

/** How a value is shown to people, beside the value itself. */
export const formatted = (row: Readonly<Fields> | undefined, field: string): unknown =>
  row?.[`${field}@${FORMATTED}`];

/** Where the organization's entity sets are. */
export function entitySet({ resource }: MicrosoftConnection, name: string): string {
  if (!resource) throw new ImporterError("Not Connected", "The connection does not name the organization");
  return `${resource.replace(/\/$/, "")}/api/data/v9.0/${name}`;
}

/** Reads something of the organization. The token goes nowhere else, also when a page names another address. */
export async function authenticatedRequest({
  communityId,
  microsoftIntegration,
  options: { url },
}: Access & Readonly<{ options: Readonly<{ url: string }> }>): Promise<unknown> {
  if (!URL.canParse(url) || new URL(url).origin !== new URL(entitySet(microsoftIntegration, "")).origin)
    throw new ImporterError("Invalid Address", "It does not belong to the connected organization");
  const token = await accessTokenOf(communityId, microsoftIntegration);
  const headers = {
    Accept: "application/json",
    Authorization: `Bearer ${token}`,
    Prefer: `odata.include-annotations="${FORMATTED}"`,
  };
  return fetchJson({ url, headers, communityId });
}

type Query = Access &
  Readonly<{
    endpoint: string;
    /** Only what belongs to this event. */
    selectedEvent?: string | undefined;
    /** Records to come with each row, by the names of the fields that refer to them. */
    expand?: readonly string[];
  }>;

/** All rows of an entity set. */
export async function commonFetch({
  communityId,
  microsoftIntegration,
  endpoint,
  selectedEvent,
  expand = [],
}: Query): Promise<Fields[]> {
  if (selectedEvent !== undefined && !GUID.test(selectedEvent))
    throw new ImporterError("Unknown Event", `"${selectedEvent}" is no event's id`);
  const query = encodePairs({
    $filter: selectedEvent && `${EVENT} eq ${selectedEvent}`,
    $expand: expand.join(",") || undefined,
  });
  const first = entitySet(microsoftIntegration, endpoint) + (query && `?${query}`);
  const pages = await followPages({
    read: (url = first) => authenticatedRequest({ communityId, microsoftIntegration, options: { url } }),
    next: (page) => textOf(page, "@odata.nextLink"),
  });
  return pages.flatMap((page) => listedAt(page, "value"));
}

/** Reads entity sets for a feed. */
export const readerFor =
  ({ _id }: FeedCommunity, microsoftIntegration: MicrosoftConnection) =>
  (endpoint: string, more: Pick<Query, "selectedEvent" | "expand"> = {}): Promise<Fields[]> =>
    commonFetch({ communityId: _id, microsoftIntegration, endpoint, ...more });
