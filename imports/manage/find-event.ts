import { getCollection } from "korvessa-platform/collection/registry";
import type Community from "korvessa-collections/models/communities/community";
import { getCommunityDomain } from "korvessa-utilities/common/domain";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { hostNameOf } from "korvessa-utilities/lib/host-name";
import isCustomDomain from "korvessa-utilities/lib/is-custom-domain";

const describe = ({ slug, name }: Community): string => `  ${slug ?? ""}  ${name ?? ""}`;

/** The event to which visitors come at an address. Without a host of its own this server's is "localhost". */
function findByAddress(address: string): Community | undefined {
  const host = hostNameOf(address);
  const isEvents = isCustomDomain(host) || host?.endsWith(getCommunityDomain(""));
  return host && isEvents ? getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOneByHost(host) : undefined;
}

/** The event that somebody names by its slug, domain or id, or by the address that the app shows. */
export function findEvent(named: string): Community {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const names = [{ slug: named }, { domain: named }, { _id: named }];
  const found = communities.findOne({ removedAt: null, $or: names }) ?? findByAddress(named);
  if (found) return found;
  const others = communities.find({ removedAt: null }, { limit: 20 }).fetch();
  const list = others.length > 0 ? `There are:\n${others.map(describe).join("\n")}` : "There is none yet.";
  throw new Error(`There is no event "${named}". ${list}`);
}
