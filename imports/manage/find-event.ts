import { getCollection } from "korvessa-platform/collection/registry";
import type Community from "korvessa-collections/models/communities/community";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const describe = ({ slug, name }: Community): string => `  ${slug ?? ""}  ${name ?? ""}`;

/** The event that somebody names by its slug, domain or id. */
export function findEvent(named: string): Community {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const found = communities.findOne({
    removedAt: null,
    $or: [{ slug: named }, { domain: named }, { _id: named }],
  });
  if (found) return found;
  const others = communities.find({ removedAt: null }, { limit: 20 }).fetch();
  const list = others.length > 0 ? `There are:\n${others.map(describe).join("\n")}` : "There is none yet.";
  throw new Error(`There is no event "${named}". ${list}`);
}
