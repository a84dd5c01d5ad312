/*
 * Adds a link to the agenda page to each "Account" group of links that still has its usual
 * content. For every group it looks up the event, the group's links, the agenda page and that
 * page's route, and gives up on the group as soon as one of them does not fit. The added link
 * itself changes the list of names, which is what keeps a second run from adding it again.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { ROUTE_TYPES } from "korvessa-utilities/constants/routes";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { isEqual } from "korvessa-vendor/lodash";

const { COMMUNITIES, NAV_LINKS, PAGE_ROUTES, PAGES } = COLLECTIONS_NAMES;
const { MEETINGS, MEETINGS_PRIVATE } = COMMUNITY_FEATURES;

/** What members found under their name. */
const BEFORE = ["My Profile", "My QR Code", "Notification Settings", "My Organization", "Sign Out"];

/** No menu led members to their own days. Those that an organiser has changed stay as they are. */
export const leadToMyAgenda: Migration = {
  number: 12,
  name: "lead members to their agenda",
  run: (store) =>
    eachInBatches(store, NAV_LINKS, { name: "Account", isParent: true }, (group) => {
      const { _id: parentId, communityId, widgetConfigId } = group;
      const community = getCollection(COMMUNITIES).findOne({ _id: communityId });
      // An event that is not found ends here too, as `undefined` counts as not enabled. Returning
      // skips this group only; the others are still visited.
      if (!community?.isSomeFeatureEnabled(MEETINGS, MEETINGS_PRIVATE)) return;
      const links = getCollection(NAV_LINKS);
      // The order matters: the names are compared with `BEFORE` one by one, so a group with the
      // same links in another order counts as changed.
      const present = links.find({ parentId, communityId }, { sort: { position: 1 } });
      const systemPageType = TYPES.MY_AGENDA;
      const page = getCollection(PAGES).findOne({ communityId, systemPageType });
      // Without a page there is no id to look for, and `pageRoute` stays empty, which the check
      // below treats like a missing route.
      const pageRoute = page && getCollection(PAGE_ROUTES).findOne({ communityId, pageId: page._id });
      if (
        !pageRoute ||
        !isEqual(
          present.map(({ name }) => name),
          BEFORE,
        )
      )
        return;
      const route = { type: ROUTE_TYPES.ROUTE, pageRouteId: pageRoute._id };
      // Positions count from 0, so 1 is the place right after "My Profile".
      const place = { communityId, widgetConfigId, parentId, position: 1 };
      links.insert({ ...place, name: "My Agenda", systemPageType, route });
    }),
};
