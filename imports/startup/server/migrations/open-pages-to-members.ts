import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The role by which the default rules let members read a page, for each type that had none. */
const ADDED: ReadonlyMap<unknown, string> = new Map([
  ["ATTENDEES", "attendee"],
  ["GAMIFICATION", "no-role"],
  ["MEETING_DETAILS", "meetings-public-list"],
  ["MEETING_SETTINGS", "meetings-public-list"],
  ["MEETING_VIRTUAL_DETAILS", "meetings-public-list"],
  ["ORGANIZATION_DETAILS", "page"],
  ["Speakers", "page"],
]);

/** Members could not read some of the pages that every event has. Where an organiser has chosen who can, it stays so. */
export const openPagesToMembers: Migration = {
  number: 1,
  name: "open the default pages to members",
  run: (store) =>
    eachInBatches(store, COLLECTIONS_NAMES.PAGES, { _mode: { $ne: "custom" } }, (page) => {
      const { _id, communityId, systemPageType, presetPageType, rolesIds = [] } = page;
      const name = ADDED.get(systemPageType) ?? ADDED.get(presetPageType);
      if (!name || typeof communityId !== "string" || !Array.isArray(rolesIds)) return;
      const role = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).findOrCreate({ communityId, name });
      if (!rolesIds.includes(role))
        getCollection(COLLECTIONS_NAMES.PAGES).table.update({ _id }, { $push: { rolesIds: role } });
    }),
};
