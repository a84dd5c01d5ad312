import { getCollection } from "korvessa-platform/collection/registry";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const FORUMS = [
  { name: "Private Messages", isPrivate: true },
  { name: "General", isPrivate: false },
];

/** Where the members of a new community write to each other and to all. */
export const forums: Creator = ({ communityId }) => {
  logObjectCreation("Creating default forums");
  for (const forum of FORUMS)
    getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).insert({ ...forum, communityId });
};
