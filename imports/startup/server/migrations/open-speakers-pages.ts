import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { TYPES } from "korvessa-utilities/constants/system-pages";

const { PAGES, PERMISSIONS_ROLES } = COLLECTIONS_NAMES;

/**
 * Visitors who could read the list of speakers were asked to sign in at each of them. Where an organiser has chosen who can open
 * the page, it stays so.
 */
export const openSpeakersPages: Migration = {
  number: 30,
  name: "open the pages of speakers to whoever may see them",
  run: (store) =>
    eachInBatches(
      store,
      PAGES,
      { systemPageType: TYPES.ATTENDEE_DETAILS, _mode: { $ne: "custom" } },
      ({ _id, communityId, rolesIds = [] }) => {
        if (typeof communityId !== "string" || !Array.isArray(rolesIds)) return;
        const role = getCollection(PERMISSIONS_ROLES).findOrCreate({ communityId, name: TARGET_ROLES.PAGE });
        if (!rolesIds.includes(role))
          getCollection(PAGES).table.update({ _id }, { $push: { rolesIds: role } });
      },
    ),
};
