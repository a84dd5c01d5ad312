import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";

const { OFFLINE_REMOVED_ITEMS } = COLLECTIONS_NAMES;

/* What was removed after a time that the device names, so that it drops its copies. */

const MINUTE = 60_000;

/** From the last full minute on: whoever has come within the same one shares the answer. */
function sinceMinute({ createdAt, ...terms }: Terms): Terms {
  const from =
    createdAt instanceof Date ? new Date(Math.floor(createdAt.getTime() / MINUTE) * MINUTE) : createdAt;
  return { ...terms, createdAt: from };
}

publication("offline/removedItems#byCommunityId", ({ terms, find }) =>
  find(OFFLINE_REMOVED_ITEMS, "communityId", sinceMinute(terms)),
);
publication("offline/removedItems#byAccountId", ({ terms, find }) =>
  find(OFFLINE_REMOVED_ITEMS, "accountId", sinceMinute(terms)),
);
publication(
  "offline/removedItems#byPersonId",
  ({ viewer: { personId }, terms, find }) =>
    personId && find(OFFLINE_REMOVED_ITEMS, "personId", { ...sinceMinute(terms), personId }),
);
