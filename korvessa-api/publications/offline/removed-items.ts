import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { OFFLINE_REMOVED_ITEMS } = COLLECTIONS_NAMES;

/* What was removed after a time that the device names, so that it drops its copies. */

publication("offline/removedItems#byCommunityId", ({ find }) => find(OFFLINE_REMOVED_ITEMS, "communityId"));
publication("offline/removedItems#byAccountId", ({ find }) => find(OFFLINE_REMOVED_ITEMS, "accountId"));
publication(
  "offline/removedItems#byPersonId",
  ({ viewer: { personId }, terms, find }) =>
    personId && find(OFFLINE_REMOVED_ITEMS, "personId", { ...terms, personId }),
);
